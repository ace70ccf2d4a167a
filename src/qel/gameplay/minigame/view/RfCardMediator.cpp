/*
 * Lets the player stop a lamp that wanders over covered cards, sends the lit colour to
 * RfCardSystem and then shows how the pick turned out. Which of its two looks the popup has is
 * decided in refresh, from the state of RfCard alone. The timer chain in highlight and the tap in
 * onClickCard work together through _stopped and _lit: the tap ends the chain and takes the card
 * that _lit names at that moment.
 */
#include "qel/gameplay/minigame/view/RfCardMediator.h"

#include <algorithm>

#include "common/Random.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Cutout.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/minigame/controller/RfCardSystem.h"
#include "qel/gameplay/minigame/model/rfCard/RfCard.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr float kLitScale = 1.24f, kLitRise = 42;
constexpr const char* kFaces[] = {"twinBlue", "twinRed", "twinYellow"};

std::string nameOf(std::size_t place) { return "card_" + std::to_string(place + 1); }

}  // namespace

void RfCardMediator::enterWithData() {
  for (std::size_t place = 0; place < RfCard::kColors.size(); ++place)
    onTap(nameOf(place), &RfCardMediator::onClickCard);
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    if (!changes["player"].has("luckCard")) return;
    // A new day has begun, at 05:00, and Esska holds another card.
    showHint();
    // While the player is still choosing, the lamp already runs and the new hint is enough. Only a
    // popup that shows an old pick has to go back to the covered cards.
    if (_picked && !card().getHasGet()) refresh();
  });
  showHint();
  refresh();
}

void RfCardMediator::showHint() { setText("Text_tips", text(card().tipKey(world().random().random(2, 4)))); }

const RfCard& RfCardMediator::card() const { return get<RfCardSystem>().getRfCard(); }

void RfCardMediator::refresh() {
  const bool picked = _picked = card().getHasGet(), won = card().hasWon();
  setText("chat_1", text(!picked ? "Ondrava_Title" : won ? "Ondrava_Win" : "Ondrava_Lost"));
  child("Text_tips").setVisible(!picked);
  child("fog").setVisible(!picked);
  child("clear").setVisible(picked);
  child("back").setVisible(!picked);
  child("twin").setVisible(picked);
  child("rewards").setVisible(picked);
  child("how").setVisible(!picked);
  if (!picked) {
    // _stopped is true at first, so the first refresh starts the lamp. A further refresh during
    // the choice finds it false and starts no second chain, which would move the lamp too often.
    if (std::exchange(_stopped, false)) highlight(0);
    return;
  }
  const auto placeOf = [](const std::string& color) {
    // A colour that isn't in kColors gives the end of the list, and the modulo turns that index
    // into 0, so the result is still the place of a card.
    const auto found = std::ranges::find(RfCard::kColors, color);
    return static_cast<std::size_t>(found - RfCard::kColors.begin()) % RfCard::kColors.size();
  };
  _stopped = true;
  view().child<Cutout>("twin.face").setCutout(kFaces[placeOf(card().getLuckCard())]);
  for (std::size_t place = 0; place < RfCard::kColors.size(); ++place) light(place, false);
  _lit = placeOf(card().getSelectCard());
  light(_lit, true);
  view().child<Figure>("esska").play(won ? "win" : "stand", !won);
  showRewards();
}

/// Whether any finger rests on a card.
bool RfCardMediator::isHeld() const {
  for (std::size_t place = 0; place < RfCard::kColors.size(); ++place)
    if (client().stage().isTouched(child(nameOf(place)))) return true;
  return false;
}

/// The lamp goes to the next card and rests there, a little longer each time. It stays while a finger is down, so the
/// player gets the card that was lit when he touched it.
void RfCardMediator::highlight(int step) {
  // A step may still be waiting when a tap stops the lamp. It ends here and asks for no other, so
  // _lit keeps the picked card.
  if (_stopped) return;
  constexpr float kSoon = 0.05f;
  if (isHeld()) return after(kSoon, [this, step] { highlight(step); });
  light(_lit, false);
  _lit = static_cast<std::size_t>(step) % RfCard::kColors.size();
  light(_lit, true);
  after(static_cast<float>(RfCard::waitAfter(step)), [this, step] { highlight(step + 1); });
}

// Sets fixed values instead of changing the present ones, so repeated calls don't add up: y is 226
// at rest and 226 + 42 = 268 when lit. The lit card is enlarged and gets z 10 to lie above its
// neighbours.
void RfCardMediator::light(std::size_t place, bool lit) {
  Node& shown = child(nameOf(place));
  shown.setZ(lit ? 10 : static_cast<int>(place) + 1);
  shown.setScale(lit ? kLitScale : 1);
  shown.child("cover").setVisible(!lit);
  Node& lamp = child("lamp");
  if (lit) lamp.setPosition(shown.position().x, lamp.position().y);
  const float rest = 226;
  shown.setPosition(shown.position().x, lit ? rest + kLitRise : rest);
}

void RfCardMediator::onClickCard() {
  if (card().getHasGet()) return;
  _stopped = true;
  get<Audio>().play("Se_Alert_Card_Turn");
  // If the pick hasn't been recorded when the callback comes, refresh finds _stopped true and
  // starts the lamp again from the first card.
  get<RfCardSystem>().requestRfCardReward(std::string(RfCard::kColors[_lit]), bind([this] { refresh(); }));
}

void RfCardMediator::showRewards() {
  Node& row = child("rewards");
  row.removeChildren();
  const std::string id = RfCard::rewardId(world().config(), card().hasWon());
  get<IconFactory>().fill(row, world().get<RewardSystem>().getContent(id), {.size = 76});
}

}  // namespace qel
