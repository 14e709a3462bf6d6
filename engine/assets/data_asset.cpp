#include "assets/data_asset.h"

#include "assets/asset_format.h"
#include "object/type.h"

TYPE(DataAsset, "Vantor.Engine.DataAsset") {}

static const AssetFormat s_data = AssetFormat::For<DataAsset>([](PackedData& data) {
  return [bytes = std::make_shared<Bytes>(std::move(data.Content))](DataAsset& asset, const HeldAssets&) {
    asset.SetData(std::move(*bytes));
  };
});
