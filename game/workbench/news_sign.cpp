// NewsSign: the text beside it says what its subjects last told their observers.
//
//   "WorldText": {}, "NewsSign": { "SubjectsList": ["../Bell", "../Ribbon"] }
#include "game/core/services/observers.h"
#include "game/touch/widgets/lists/scroll_item_controller.h"
#include "game/touch/widgets/lists/scroll_touch_controller.h"
#include "game/touch/widgets/lists/transformable_controller.h"
#include "object/type.h"
#include "text/world_text.h"

class NewsSign : public Observer {
 public:
  void OnNotify(ISubject& subject, const std::any& news) override;
};

TYPE(NewsSign, "Vantor.Workbench.NewsSign") { type.Base<Observer>(); }

namespace {
template <class T>
std::string WordFor(const T& value) {
  if constexpr (std::is_enum_v<T>) {
    return std::string(Types::NameOf(value));
  } else if constexpr (std::is_arithmetic_v<T>) {
    return std::to_string(value).substr(0, 4);
  } else {
    return value ? value->OwnObject().Name() : std::string();
  }
}

template <class... Kinds>
std::string WordForOneOf(const std::any& news) {
  std::string word;
  const auto read = [&](const auto* value) {
    if (value) word = WordFor(*value);
  };
  (read(std::any_cast<Kinds>(&news)), ...);
  return word;
}
}  // namespace

void NewsSign::OnNotify(ISubject& subject, const std::any& news) {
  const auto* sender = dynamic_cast<Component*>(&subject);
  const Ref<WorldText> text = GetComponent<WorldText>();
  if (!sender || !text) return;
  text->SetText(sender->OwnObject().Name() + ": " +
                WordForOneOf<ButtonComponentState, ScrollItemNotifyState, TransformableTouchStates, int, float,
                             Ref<UIButton>, Ref<ScrollTouchController>, Ref<ItemContainer>>(news));
}
