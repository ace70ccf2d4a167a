#include "qel/gameplay/minigame/view/MiniGameResultMediator.h"

#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Frames of the photograph's clip: when it flashes, and when the card appears.
constexpr float kFlashFrame = 11, kCardFrame = 30;
// Seconds between two rosettes, and between two rewards.
constexpr float kRosetteGap = 0.25f;
constexpr float kRewardGap = 0.3f;

}  // namespace

Amounts miniGameRewards(const Value& rewards) {
  Amounts amounts;
  for (const Value& one : rewards.items()) amounts.push_back({one["id"].text(), one["num"].integer()});
  return amounts;
}

void MiniGameResultMediator::enterWithData(const MiniGameCard& data) {
  onTap("main.card.beginbtn", [this] { onClickAgain(); });
  child("main.sweeps").setVisible(false);
  for (const auto& event : {EVT_CLUB_MINIGAME_BUYTIMES_SCUESS, EVT_ACTIVITY_MINIGAME_BUYTIMES_SCUESS})
    mapEvent(event, [this](const None&) { refreshPlays(); });
  mapEvent<ResetDone>(EVT_RESET_DONE, [this](const ResetDone&) { refreshPlays(); });
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent&) { refreshPlays(); });
  showResult(data);
}

void MiniGameResultMediator::showResult(const MiniGameCard& card) {
  _card = card;
  get<Audio>().play("Se_Alert_New_Reward");
  takePhoto();
  const auto game = gameState();
  setText("main.card.title", text(game ? game->name : isGood() ? "MiniGame_Won" : "MiniGame_Lost"));
  setText("main.card.best.num", GameStyle::amountText(_card.highscore));
  child("main.card.best").setVisible(presentMiniGame(world(), _card.game).has_value());
  showRosettes();
  showStars();
  showRewards();
  refreshPlays();
}

/// What the card says of the game. Empty for a game at a point of the campaign. When an activity has ended meanwhile,
/// the tables still know its texts and scores.
std::optional<MiniGameState> MiniGameResultMediator::gameState() const {
  if (_card.game.empty()) return std::nullopt;
  const auto here = presentMiniGame(world(), _card.game);
  return here ? here : miniGameFromTables(world(), _card.game);
}

/// Whether the photograph shows a success. A play that brought a reward is one, even when it was lost.
bool MiniGameResultMediator::isGood() const {
  const auto game = gameState();
  return _card.isWin || !_card.rewards.empty() || (game && game->reachedSteps(_card.score) > 0);
}

void MiniGameResultMediator::showStars() {
  Node& list = child("main.stars");
  list.removeChildren();
  for (const MiniGameStar& star : _card.stars) {
    Node& line = list.add(child("star").clone());
    line.setVisible(true);
    line.child("icon").setGray(!star.kept);
    line.child("icon").setOpacity(star.kept ? 255 : 120);
    line.child<Label>("desc").setText(text(star.desc));
  }
}

/// Plays the clip of the photograph, then shows the card.
void MiniGameResultMediator::takePhoto() {
  if (_photo) _photo->remove();
  const bool joy = isGood();
  _photo = &child("main.photo").make<Clip>(joy ? "main_feijijieshu" : "lose_feijijieshu");
  const Size size = child("main.photo").size();
  _photo->setPosition(size.width / 2, size.height / 2);

  Node& picture = _photo->slot("photo.picture");
  const Vec2 middle{picture.size().width / 2, picture.size().height / 2};
  auto place = std::make_unique<Backdrop>(_card.photo.place, Backdrop::View::Battle);
  place->setSize({1136, 640}).setScale(0.42f).setPosition(middle);
  picture.add(std::move(place));
  if (!_card.photo.hero.empty()) {
    auto hero = std::make_unique<Figure>(_card.photo.hero, 1.0f);
    hero->setPose(joy ? "win" : "down");
    hero->setPosition(middle.x, joy ? 24 : 34);
    picture.add(std::move(hero));
  } else {
    auto hero = std::make_unique<Sprite>(Pictures::icon(joy ? _card.photo.won : _card.photo.lost, 190));
    hero->setSize({190, 190}).setPosition(middle);
    picture.add(std::move(hero));
  }
  Node& score = _photo->slot("photo.score");
  score.child<Label>("score").setText(GameStyle::amountText(_card.score));
  score.child("bonus").setVisible(_card.bonus > 0);
  score.child<Label>("bonus").setText(
      text("MiniGame_FromClub", Value::map({{"num", GameStyle::amountText(_card.bonus)}})));
  // Picture and score appear on the paper with the flash.
  for (Node* later : {&picture, &score}) {
    later->setVisible(false);
    _photo->atFrame(kFlashFrame, [later] { later->setVisible(true); });
  }
  _photo->slot("record").setVisible(_card.isHightScore);
  _photo->playOnce();

  Node& paper = child("main.card").setVisible(false);
  _photo->atFrame(kCardFrame, [&paper] {
    paper.setVisible(true).setScale(0.8f).setOpacity(0);
    paper.run(together({fadeIn(0.2f), scaleTo(0.3f, 1).eased(Ease::outBack)}));
  });
}

/// Shows the scores that win a prize. The rosettes of reached scores appear one after the other.
void MiniGameResultMediator::showRosettes() {
  const auto game = gameState();
  const int reached = game ? game->reachedSteps(_card.score) : 0;
  for (int place = 1; place <= 3; ++place) {
    Node& one = child("main.card.rosettes." + std::to_string(place));
    const bool there = game && place <= static_cast<int>(game->steps.size());
    one.setVisible(there);
    if (!there) continue;
    one.child<Label>("score").setText(GameStyle::amountText(game->steps[static_cast<std::size_t>(place) - 1].score));
    Sprite& won = one.child<Sprite>("icon.won");
    won.setPicture(Pictures::icon("rosette" + std::to_string(place), 78));
    won.stopActions();
    won.setVisible(false);
    if (place > reached) continue;
    won.setScale(1.8f);
    won.run(sequence({delay(kCardFrame / 24 + 0.3f + kRosetteGap * static_cast<float>(place)), show(),
                      scaleTo(0.18f, 1).eased(Ease::inQuad)}));
  }
}

void MiniGameResultMediator::showRewards() {
  Node& row = child("main.card.rewardstr");
  row.removeChildren();
  float wait = kCardFrame / 24 + 0.6f;
  for (const Amount& one : _card.rewards) {
    if (one.amount <= 0) continue;
    Cell& cell = row.add(get<IconFactory>().createIcon(one.id, one.amount, {.size = 74}));
    // Transparent instead of hidden, so that the icon keeps its room in the row.
    cell.setOpacity(0);
    cell.run(sequence({delay(wait), callWithNode([](Node& node) { node.setOpacity(255).setScale(0.3f); }),
                       scaleTo(0.25f, 1).eased(Ease::outBack)}));
    wait += kRewardGap;
  }
  const bool none = row.children().empty();
  row.setVisible(!none);
  child("main.card.nothing").setVisible(none && !_card.game.empty());
  if (none) setText("main.card.nothing", whyNoReward());
}

std::string MiniGameResultMediator::whyNoReward() const {
  const auto game = gameState();
  const bool othersPay = world().get<ClubMiniGameList>().getPrizesLeft() > 0;
  const int first = game && !game->steps.empty() ? game->steps.front().score : 0;
  // In darts a score only earns its rosette. The prizes are on the wheel.
  const bool onWheel = first > 0 && game->steps.front().reward.empty();
  const char* why = _card.score == 0              ? "LittleGame_NoPoints"
                    : onWheel                     ? "LittleGame_OnWheel"
                    : 4 * _card.score < 3 * first ? "LittleGame_First"
                                                  : "LittleGame_NoReward";
  if (game && (game->limitReached || !othersPay)) why = othersPay ? "MiniGame_DoneHere" : "LittleGame_UpperLimite";
  return text(why, Value::map({{"score", first}}));
}

void MiniGameResultMediator::refreshPlays() {
  const auto state = presentMiniGame(world(), _card.game);
  child("main.card.plays").setVisible(state.has_value());
  // There is no other play when the activity has ended.
  child("main.card.beginbtn").setVisible(state || _card.game.empty());
  if (!state) return;
  setRichText("main.card.plays.time", "MiniPlaneText14",
              Value::map({{"num", state->left},
                          {"num2", state->allowed + state->bought},
                          {"color", state->left > 0 ? "#2f9a4a" : "#d0342c"}}));
}

void MiniGameResultMediator::onClickAgain() {
  const auto state = presentMiniGame(world(), _card.game);
  if (state && state->left <= 0) {
    // When no play can be bought either, `tryBuyTimes` plays this sound itself.
    if (state->mayBuy > 0) get<Audio>().play("Se_Ty_Error");
    return get<MiniGameSystem>().tryBuyTimes(_card.game);
  }
  close({.ignoreRefresh = true});
}

}  // namespace qel
