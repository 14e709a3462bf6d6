#pragma once
// What food hands on to what becomes of it: its ingredient, its filling, its icing.
//
//   struct PieTransferData : TransferData { std::string Crust, Filling; };
//
// A recipe asks every part of what goes in, and hands all that it got to the first ITransferOutput of the result, as
// soon as that is there. A part takes the kinds that it knows.
#include <memory>
#include <vector>

class SceneObject;

struct TransferData {
  virtual ~TransferData() = default;
};

class ITransferInput {
 public:
  virtual ~ITransferInput() = default;
  virtual std::shared_ptr<const TransferData> GetTransferData() = 0;  // null: nothing
};

class ITransferOutput {
 public:
  virtual ~ITransferOutput() = default;
  virtual void ProcessData(const std::shared_ptr<const TransferData>& data) = 0;
};

// To that of its parts which takes such things, as soon as it is awake: nobody sees a cake without its icing.
void HandOver(const std::vector<std::shared_ptr<const TransferData>>& data, SceneObject& dish);
