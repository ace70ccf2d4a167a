/*
 * Fills a panel with one button for each configured emoji, sends the one the player taps, and
 * shows it on the "own" side at once without waiting for an answer. Emoji that arrive by event go
 * to the "rival" side. Both ways meet in showEmoji(), which plays the same short animation on
 * either card.
 */
#include "qel/gameplay/ladder/view/LiveEmojiWidget.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"

namespace qel {
namespace {

// Seconds until the player can send the next emoji.
constexpr float kPause = 3;

}  // namespace

LiveEmojiWidget::LiveEmojiWidget(Client& client, Node& view, Data) : BaseWidget(client, view) {
  onTap("btn_emoji", [this] { child("choice").setVisible(!child("choice").visible()); });
  for (const Value& id : world().config().constant("RTPK_Emoji").items()) {
    Node& button = child("choice").add(child("emoji").clone()).setName("emoji_" + id.text());
    const std::string picture = world().config().row<"Emoji">(id.view())["ResName"].text();
    button.child<Sprite>("picture").setPicture(Pictures::icon(picture, 38));
    onTap(button, [this, id = id.text()] { send(id); });
  }
  mapEvent(EVT_RTPVP_BATTLE_EMOJI, [this](const RTPVPEmoji& emoji) { showEmoji("rival", emoji.id); });
}

void LiveEmojiWidget::send(const std::string& id) {
  get<RTPVPController>().sendEmoji(id);
  child("choice").setVisible(false);
  showEmoji("own", id);
  // The panel is closed and its button stays hidden for kPause seconds, so nothing can be picked
  // until the pause is over.
  child("btn_emoji").setVisible(false);
  child("btn_emoji").run(sequence({delay(kPause), show()}));
}

void LiveEmojiWidget::showEmoji(const char* side, const std::string& id) {
  const std::string picture = world().config().row<"Emoji">(id)["ResName"].text();
  // The emoji may be newer than this client's tables.
  if (picture.empty()) return;
  Node& card = child(side);
  view().child<Sprite>(std::string(side) + ".picture").setPicture(Pictures::icon(picture, 40));
  // An earlier emoji may still be in its sequence, whose hide() would cut the new one short.
  // Opacity and scale are set again because that sequence may have stopped halfway.
  card.stopActions();
  card.setVisible(true).setOpacity(255).setScale(0.4f);
  card.run(sequence({scaleTo(0.25f, 1).eased(Ease::outBack), delay(2), fadeOut(0.3f), hide()}));
}

}  // namespace qel
