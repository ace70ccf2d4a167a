#include "qel/base/ViewTransition.h"

#include "engine/Action.h"
#include "engine/Stage.h"

namespace qel {

namespace {

/// Popups move as if they hung on threads from above the screen, so they swing around the middle of their upper edge.
void hang(Node& view) {
  const Size size = view.size();
  view.setAnchor({0.5f, 1}).setPosition(size.width / 2, size.height);
}

class PopupEnter : public ViewTransition {
 public:
  void run(Node& view, std::function<void()> finished) override {
    hang(view);
    const Vec2 place = view.position();
    // The popup is half visible from its first frame on, because the dark mask alone would flash.
    view.setPosition(place + Vec2{0, 60}).setRotation(0).setOpacity(110);
    view.run(fadeIn(0.08f));
    view.run(sequence({moveTo(0.32f, place).eased(Ease::outBack), call(std::move(finished))}));
    view.run(sequence({rotateTo(0.16f, 0.9f).eased(Ease::sine), rotateTo(0.16f, -0.45f).eased(Ease::sine),
                       rotateTo(0.2f, 0).eased(Ease::sine)}));
  }
};

class PopupExit : public ViewTransition {
 public:
  void run(Node& view, std::function<void()> finished) override {
    hang(view);
    view.stopActions();
    view.run(fadeOut(0.18f).eased(Ease::inQuad));
    view.run(rotateTo(0.18f, 0.6f));
    view.run(sequence({moveBy(0.18f, {0, 80}).eased(Ease::inQuad), call(std::move(finished))}));
  }
};

}  // namespace

std::unique_ptr<ViewTransition> ViewTransitionFactory::create(ViewTransitionType type) {
  switch (type) {
    case ViewTransitionType::kPopupEnter:
      return std::make_unique<PopupEnter>();
    case ViewTransitionType::kPopupExit:
      return std::make_unique<PopupExit>();
    case ViewTransitionType::kNone:
      break;
  }
  return nullptr;
}

}  // namespace qel
