/*
 * A hero's card that can be tapped, held or dragged, with a portrait, stars and a bar for the
 * waiting time. The touch handler turns the phases of a touch into calls of the listener, which
 * decides what they mean. `_carrier` is the finger that drags the card; while it is set, other
 * fingers, new homes and holds don't move or trigger anything, and only the portrait is seen.
 */
#include "qel/battle/view/HeroCardWidget.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Hold.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/Sprite.h"

namespace qel {

namespace {

constexpr Size kCard{72, 84};
// Pixels from which on a touch drags the card.
constexpr float kDrag = 10;
constexpr float kStarStep = 8.5f;
// The number of stars that fit below a portrait.
constexpr int kMostStars = 8;

}  // namespace

HeroCardWidget::HeroCardWidget(const record::HeroCard& card, int place, const Listener& listener)
    : _card(card), _place(place), _listener(listener) {
  setSize(kCard);
  setName("hero" + std::to_string(place));
  _portrait = &add(makePortrait(figure(), 52, Color::hex(0xFFC24A)));
  _portrait->setPosition(kCard.width / 2, 42).setTouchable(false);
  const int stars = std::min(card.star, kMostStars);
  for (int i = 0; i < stars; ++i) {
    Node& star = _portrait->make<Sprite>(Pictures::icon("star", 14));
    // Counts from the middle of the row, and its square lifts the outer stars into an arc. Three
    // stars have -1, 0 and 1: they stand 8.5 pixels apart, the outer ones 0.4 higher.
    const float off = static_cast<float>(i) - static_cast<float>(stars - 1) / 2;
    star.setPosition(_portrait->size().width / 2 + kStarStep * off, -2 + 0.4f * off * off).setTouchable(false);
  }
  keep(touched().connect([this](Node&, const Touch& touch) {
    // A second finger changes nothing.
    if (_carrier && touch.id != _carrier) return;
    const bool moved = (touch.at - touch.start).length() > kDrag;
    // Once the drag has begun it goes on, even if the finger comes back to within kDrag of its
    // start.
    if (touch.phase == Touch::Phase::Moved && (moved || _carrier)) {
      _carrier = touch.id;
      // Touches are in world coordinates, positions in those of the parent.
      setPosition(parent()->fromWorld(touch.at));
      _listener.dragged(*this, touch.at);
    } else if (touch.phase == Touch::Phase::Ended) {
      // The finger is forgotten before the listener is called, so that a setHome() from there
      // moves the card again. The card doesn't go home by itself after a drop.
      if (std::exchange(_carrier, {})) return _listener.dropped(*this, touch.at);
      isTapCanceled() ? _listener.canceled() : _listener.tapped(*this);
    } else if (touch.phase == Touch::Phase::Canceled) {
      _carrier.reset();
      goHome();
      _listener.canceled();
    }
  }));
  keep(onHold(*this, [this] {
    if (!_carrier) _listener.held(*this);
  }));
}

void HeroCardWidget::setHome(Vec2 home) {
  // A repeated call with the same home leaves a card alone that goHome() is still moving.
  if (home == _home) return;
  _home = home;
  // A dragged card stays with its finger; the new home counts from the next goHome().
  if (!_carrier) setPosition(home);
}

void HeroCardWidget::goHome() { run(qel::moveTo(0.2f, _home).eased(Ease::outBack)); }

// `waiting` is the share of the time that is still to wait, from 1 down to 0 when the card is
// ready.
void HeroCardWidget::show(float waiting, bool possible) {
  _waiting = waiting;
  _portrait->setGray(waiting > 0 || !possible);
}

void HeroCardWidget::draw(Renderer& renderer, const Transform& world, const Look& look) {
  if (_carrier) return;
  PaperBrush brush(renderer, world, look, static_cast<std::uint32_t>(_place));
  const Rect card{0, 0, kCard.width, kCard.height};
  brush.blur({0, -5, card.width, card.height}, 12, 8, Color::hex(0x070318, 150));
  brush.fill({0, 1.6f, card.width, card.height}, 12, Color::hex(0xFFC24A));
  brush.fill(card, 12, Color::hex(0x332D7C), Color::hex(0x1D194C));
  if (_waiting > 0) brush.fill({4, 4, card.width - 8, 6}, 3, Color::hex(0x0D0930));
  // Fills up as the wait goes by: with 0.25 left, 48 of the 64 pixels are gold.
  if (_waiting > 0) brush.fill({4, 4, (card.width - 8) * (1 - _waiting), 6}, 3, Color::hex(0xFFC24A));
}

}  // namespace qel
