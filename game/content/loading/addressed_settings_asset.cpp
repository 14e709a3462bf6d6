#include <string>
#include <vector>

#include "assets/asset.h"
#include "object/type.h"

// The labels that authors may give to assets of the catalogue. For data only.
class AddressedSettingsAsset : public Asset {
  DESCRIBED;

 private:
  std::vector<std::string> _labels;
};

TYPE(AddressedSettingsAsset, "Vantor.Loading.AddressedSettingsAsset") {
  type.Base<Asset>();
  type.Field("Labels", &AddressedSettingsAsset::_labels);
}
