#include "qel/gameplay/common/grid/GoodsFlight.h"

#include <memory>

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"

namespace qel {

void flyHome(Node& screen, Vec2 from, const std::string& picture, const Node* home, bool many) {
  constexpr int kPieces = 7, kAboveAll = 900;
  const Vec2 to = home ? screen.fromWorld(home->worldBounds().center()) : from + Vec2{0, 90};
  for (int i = 0; i < (many ? kPieces : 1); ++i) {
    Node& piece = screen.add(std::make_unique<Sprite>(Pictures::icon(picture, 44)), kAboveAll);
    piece.setTouchable(false).setPosition(from).setOpacity(0);
    piece.run(sequence(
        {delay(0.08f * static_cast<float>(i)), fadeIn(0.01f), moveTo(0.5f, to).eased(Ease::inSine), removeSelf()}));
  }
}

}  // namespace qel
