#include "qel/gameplay/adventure/view/AdventureBg.h"

#include "engine/widgets/Sprite.h"

namespace qel {

namespace {

// Design pixels after which the scenery begins again.
constexpr float kWidth = 1520;
// Design pixels a frame.
constexpr float kStep = 20;
constexpr float kFrame = 1 / 30.0f;

}  // namespace

AdventureBg::AdventureBg(Client& client, Node& view)
    : BaseWidget(client, view), _first(&child("backdrop1")), _second(&child("backdrop2")) {
  every(kFrame, [this] {
    if (_running) move(kStep);
  });
}

void AdventureBg::show(std::string_view place) {
  for (Node* backdrop : {_first, _second})
    static_cast<Sprite*>(backdrop)->setPicture("place:" + std::string(place) + "/battle");
}

void AdventureBg::move(float step) {
  for (Node* backdrop : {_first, _second}) backdrop->setPosition(backdrop->position() - Vec2{step, 0});
  // The second picture covers the whole background now, so the first one goes to wait behind it.
  if (_second->position().x <= kWidth / 2) {
    _first->setPosition(_second->position() + Vec2{kWidth, 0});
    std::swap(_first, _second);
  }
}

}  // namespace qel
