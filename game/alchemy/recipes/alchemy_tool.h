#pragma once
// IAlchemyTool: a knife, a rolling pin. It is held over something, and shows that it works when its recipe begins.
class IAlchemyTool {
 public:
  virtual ~IAlchemyTool() = default;
  virtual void Play() = 0;
};
