/*
 * Lets the player write a letter and passes the words to _letter.send. Whoever opens the popup can
 * supply send and so decide where the letter goes; without it, writeToClub prepares a letter to
 * the club. _tag follows the place mentioned in the text: changes of the field pass through it,
 * insertPlace adds a place, and send asks it which place belongs to the final words.
 */
#include "qel/gameplay/club/view/ClubMailTipMediator.h"

#include <algorithm>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "legs/GameConfigs.h"
#include "protocol/club.h"
#include "qel/base/widgets/InputTips.h"

namespace qel {

void ClubMailTipMediator::enterWithData(const GroupLetter& data) {
  _letter = data;
  // Must be read before writeToClub, which fills in send. The title and the number of letters left
  // are set there too, so they are shown only afterwards.
  const bool club = !_letter.send;
  if (club) writeToClub();
  setText("main.title", _letter.title);
  // left can be negative, as it may be the difference between a limit and a count. It is then
  // shown as 0, in red.
  setRichText("main.left", "Club_Text199",
              Value::map({{"num", std::max(_letter.left, 0)}, {"color", _letter.left > 0 ? "#ffb43e" : "#ff0000"}}));
  child("main.tools").setVisible(!world().get<GameConfigs>().has("closeClubMail"));
  onTap("main.tools.mapbtn", [this] {
    if (_letter.choosePlace) return _letter.choosePlace();
    showTip(text("Item_PleaseWait"));
  });
  // Gray is only a look here: a tap still answers, with a tip.
  child("main.tools.mapbtn").setGray(!_letter.choosePlace);
  for (const char* tool : {"linkbtn", "chatmmemberbtn", "expressionbtn"}) {
    Node& button = child(std::string("main.tools.") + tool);
    button.setVisible(club).setGray(true);
    onTap(button, [this] { showTip(text("Item_PleaseWait")); });
  }
  _field = &view().child<EditBox>("main.textfiled");
  _field->setMaxLength(world().config().constant("Club_Mail_Number").asInt());
  refuseBadWords(*this, *_field, child("main.sendbtn"), "Input_Tip4");
  keep(_field->events().connect([this](EditBox::Event event) {
    if (event != EditBox::Event::Changed) return;
    // Writes the text back only if the tag changed it, so an ordinary edit doesn't set the field
    // again from within its own event.
    if (std::string words = _tag.edited(_field->text()); words != _field->text()) _field->setText(words);
  }));
  mapEvent(EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS, &ClubMailTipMediator::insertPlace);
  onTap("main.sendbtn", &ClubMailTipMediator::send);
}

void ClubMailTipMediator::writeToClub() {
  auto& clubs = get<ClubSystem>();
  _letter.title = text("Club_Text46");
  _letter.left = clubs.getMailLimitCount() - clubs.getClubInfoOj().sendMailCount;
  // The place, the second argument, goes unused for a club letter. sent is called only from the
  // answer, after the tip.
  _letter.send = [this, &clubs](const std::string& words, int, std::function<void()> sent) {
    clubs.sendClubMail(text("Club_Text178"), words, bind([this, sent] {
                         showTip(text("Club_Text179"));
                         sent();
                       }));
  };
  // Only the leader may write to the club, and after these events that may be another player.
  mapEvent(EVT_CLUB_REFRESHCLUBINFO_SUCC, [this](const None&) { close(); });
  mapEvent(EVT_CLUB_PUSHPOSITIONCHANGE_SUCC, [this](const None&) { close(); });
}

void ClubMailTipMediator::insertPlace(const LetterPlace& place) {
  // Works on a copy, so that a refused tag leaves _tag in step with the text still in the field.
  PlaceTag tag = _tag;
  const std::string words = tag.put(_field->text(), place.pos, place.Xy);
  // A tag that is cut off names no place, and the player might not notice, so a tag that doesn't fit is refused.
  if (utf8Length(words) > static_cast<std::size_t>(_field->maxLength())) return showTooLong();
  // Set before the text, so that a change event caused by setText already meets the new tag.
  _tag = tag;
  _field->setText(words);
}

void ClubMailTipMediator::showTooLong() {
  showTip(text("Tips_WordNumber_Limit", Value::map({{"number", _field->maxLength()}})));
}

void ClubMailTipMediator::send() {
  const std::string& words = _field->text();
  if (words.empty()) return showTip(text("ClubMailNotInput_Text"));
  // size() counts bytes, while the field's limit counts characters: a character of three bytes in
  // UTF-8 counts as 3 here.
  if (words.size() > protocol::club::kLongestLetter) return showTooLong();
  // The popup closes only when send calls back, so the words remain if the letter doesn't go out.
  _letter.send(words, _tag.placeIn(words), bind([this] { close(); }));
}

}  // namespace qel
