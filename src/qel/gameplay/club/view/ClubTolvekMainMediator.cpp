/*
 * Runs the screen on which packs are opened. openPack() requests a pack; its answer goes to
 * runOpenAnim(), whose scene ends in skipOpenAnim(), or straight to the latter if the player skips
 * animations. The result clip then calls finishOpening(), and closeResult() brings back the idle
 * scene. _opens holds from the request to the end of the result and keeps the rewards panel from
 * telling too early, while _running covers the animations and blocks new openings and leaving.
 * _frames holds the frame handlers of one result.
 */
#include "qel/gameplay/club/view/ClubTolvekMainMediator.h"

#include <algorithm>
#include <array>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/club/view/FreeLayer.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

// This array, kStarts, kBursts and kSounds share one index, the orb's number minus one, so their
// order and length must stay the same.
constexpr std::array kOrbs = {"orbGold", "orbPlum", "orbRose", "orbBlue", "orbTeal"};
// The frame at which each orb's clip begins, so that the orbs are spread around Tolvek.
constexpr std::array kStarts = {1.0f, 80.0f, 160.0f, 240.0f, 320.0f};
// The frames at which the orbs burst, and at which each one sounds.
constexpr std::array kBursts = {6.0f, 16.0f, 26.0f, 35.0f, 47.0f};
// The sounds follow the bursts by 14 to 22 frames, close to frame 21 of the burst clip, at which
// the gem appears. The second orb, for example, bursts at 16 and sounds at 37.
constexpr std::array kSounds = {20.0f, 37.0f, 48.0f, 56.0f, 68.0f};
// Colours of the gem qualities from green on, for rich text.
constexpr std::array kGemColors = {"#62D69B", "#7FB2FF", "#C79BFF", "#FFB83E"};
// The speed of the opening and of the result, once a tap has made them faster.
constexpr float kFastRun = 2, kFastResult = 3;
// How far the scene moves while a pack opens, in pixels.
constexpr Vec2 kCloser{-30, 20};

std::string numbered(const char* name, int number) { return name + std::to_string(number); }

}  // namespace

// --- the screen

void ClubTolvekMainMediator::enterWithData() {
  showTopInfo(*this, text("EightPieceText7"), {CurrencyIdKind::kClub, CurrencyIdKind::kDiamond});
  onTap("main.button_open", [this] { openPack(false); });
  onTap("main.button_rank", [this] { _system.requestTolvekRank(1, 20, bind([this] { popup(kClubTolvekRankView); })); });
  onTap("main.button_rule", [this] { popup(kClubTolvekRuleView); });
  onTap("main.left_bg.button_reward_panel.button_reward", [this] { popup(kClubTolvekRecordView); });
  auto& skip = view().child<CheckBox>("main.skip_btn");
  keep(skip.changed().connect([this](bool on) {
    get<Audio>().play("Se_Click_Common_2");
    _system.setSkipAnim(on);
  }));
  // Creates _scene and _result, which every opening uses, and so has to run before a pack can be
  // opened.
  buildScene();
  every(3, [this] {
    if (_running) return;
    // Each tick flips the bubble: one hides it, the next shows a newly drawn saying.
    if (Node& bubble = child("main.pop_bg"); bubble.visible())
      bubble.setVisible(false);
    else
      showSaying();
  });
  // Not while a pack opens: the player's own find would be announced before he sees it.
  askEvery(3, [this] {
    if (!_running) _system.requestGetAnnounce();
  });
  mapEvent(EVT_CLUB_TOLVEK_RECEIVE_ANNOUNCE,
           [this](const TolvekAnnounces& came) { showAnnounces(came.isFirstRequest); });
  mapEvent(EVT_CLUB_TOLVEK_REWARD_CHANGE, &ClubTolvekMainMediator::refresh);
  mapEvent(EVT_CLUB_TOLVEK_REOPEN_SUCC, &ClubTolvekMainMediator::refresh);
  mapEvent(EVT_RESET_DONE, [this](const auto&) { dismiss(); });
  redPoint("main.button_open", [this] { return _system.getTolvek().isTodayNotPlayed(); });
  redPoint("main.left_bg.button_reward_panel.button_reward", [this] {
    // The point shows once the last pack is open, until the player has finished the packs himself.
    const ClubTolvek& tolvek = _system.getTolvek();
    return !tolvek.getManualFinish() && tolvek.getCurOpenPackIndex() == tolvek.getPackNumber();
  });
  _system.requestGetAnnounce(true);
  refresh();
}

void ClubTolvekMainMediator::onBack() {
  get<Audio>().play("Se_Click_Close_2");
  // During an animation the tap is heard but doesn't leave, so the opening always reaches
  // finishOpening().
  if (!_running) dismiss();
}

void ClubTolvekMainMediator::showSaying() {
  const Value& sayings = world().config().constant("EightPieceBubbleText");
  if (sayings.empty()) return;
  // The draw counts from 1, hence the minus one at the lookup below. An empty list has already
  // returned, as there would be nothing to draw from.
  const int drawn = world().random().random(static_cast<int>(sayings.size()));
  setText("main.pop_bg.text", text(sayings.at(static_cast<std::size_t>(drawn) - 1).view()));
  child("main.pop_bg").setVisible(true);
}

void ClubTolvekMainMediator::showAnnounces(bool first) {
  const auto& all = _system.getAnnounceList();
  auto& list = view().child<ScrollView>("main.left_bg.announce_bg.announce_listview");
  if (first) {
    // The first answer shows just the latest three at once: of 8 announcements those with index 5
    // to 7, of 2 both. The rest counts as shown.
    for (std::size_t i = all.size() - std::min<std::size_t>(all.size(), 3); i < all.size(); ++i) addAnnounce(all[i]);
    _shownAnnouncements = all.size();
  } else if (_shownAnnouncements < all.size()) {
    // Later each event adds a single line. With 8 shown of 12, index 8 is added and the oldest
    // line goes, since more wait; with 8 shown of 9 the oldest line stays.
    addAnnounce(all[_shownAnnouncements++]);
    // The layout has to include the new line before the range is read, or the list would stop
    // short of it.
    adjustLayoutAround(list);
    list.scrollTo(list.range(), true);
    // While more announcements wait, each new line replaces the oldest one.
    if (_shownAnnouncements + 1 < all.size() && !list.content().children().empty())
      list.content().children().front()->remove();
  }
  child("main.left_bg.announce_bg.announce_empty_notice").setVisible(all.empty());
}

void ClubTolvekMainMediator::addAnnounce(const ClubTolvekSystem::Announce& one) {
  const auto item = world().config().row<"Item">(one.itemId);
  // kGemColors has four entries and begins at quality 2, so quality 5 takes index 3. The clamp
  // keeps other qualities inside the array.
  const auto quality = static_cast<std::size_t>(std::clamp<std::int64_t>(item["Quality"].integer(), 2, 5));
  Node& line = view()
                   .child<ScrollView>("main.left_bg.announce_bg.announce_listview")
                   .content()
                   .add(child("announce_cell").clone());
  line.setVisible(true).setName("line");
  line.as<RichText>().setText(text("EightPieceText1", Value::map({{"name", one.nickname},
                                                                  {"num", " " + std::to_string(one.amount) + " "},
                                                                  {"itemname", text(item["Name"].view())},
                                                                  {"itemnamecolor", kGemColors[quality - 2]}})));
}

void ClubTolvekMainMediator::refresh() {
  const ClubTolvek& tolvek = _system.getTolvek();
  // The count of packs is updated even during an opening; only what would give away the rewards
  // waits below.
  child("main.button_open").setGray(tolvek.getLeaveOpenCount() < 1);
  setText("main.leave_times", std::to_string(tolvek.getLeaveOpenCount()));
  // The panel shows the rewards of a pack only after the opening animation has shown them.
  if (_opens) return;
  // finishOpening() calls this method again after clearing _opens, so a change that was held back
  // appears then.
  Node& rewards = child("main.left_bg.rewards.reward_panel");
  rewards.removeChildren();
  const Rewards all = tolvek.getTotalRewards();
  get<IconFactory>().fill(rewards, all, {.size = all.size() > 3 ? 44.0f : 78.0f});
  child("main.left_bg.rewards.reward_empty_notice").setVisible(all.empty());
  setText("main.left_bg.orange_num", std::to_string(tolvek.getGemsNumByQuality(GemQuality::orange)));
  setText("main.left_bg.purple_num", std::to_string(tolvek.getGemsNumByQuality(GemQuality::purple)));
  // Packs have been opened, but the player has not finished yet. This selects the bubble, the
  // title and one of the button's three texts.
  const bool waits = !tolvek.getRecordList().empty() && !tolvek.getManualFinish();
  child("main.left_bg.button_reward_panel.Panel_bubble").setVisible(waits);
  setText("main.left_bg.button_reward_panel.button_reward", text(tolvek.getManualFinish() ? "TolVek_FinishedShort"
                                                                 : waits                  ? "TolVek_Take"
                                                                                          : "TolVek_Packed"));
  setText("main.left_bg.reward_title", text(waits ? "TolVek_Waits" : "TolVek_Sum"));
  refreshRedPoints();
}

void ClubTolvekMainMediator::openPack(bool continued) {
  if (_running) return;
  // With no pack left the tap leads to the record of the packs, unless the player has already
  // finished.
  if (_system.getTolvek().getLeaveOpenCount() < 1) {
    get<Audio>().play("Se_Ty_Error");
    showTip(text("EightPieceText21"));
    if (!_system.getTolvek().getManualFinish()) popup(kClubTolvekRecordView);
    return;
  }
  get<Audio>().play(continued ? "Se_Click_Common_1" : "Se_Click_Niudan");
  // Set before the request, so that a reward event which arrives with the answer can't fill the
  // panel before the animation. If the request fails, the second callback clears it again.
  _opens = true;
  _system.requestOpenNewPack(bind([this](const TolvekPack& pack) {
                               if (_system.isSkipAnim())
                                 skipOpenAnim(pack);
                               else
                                 runOpenAnim(pack);
                             }),
                             bind([this] { _opens = false; }));
}

// --- the opening animation

void ClubTolvekMainMediator::buildScene() {
  _scene = &freeLayerOf(child("main.scene")).make<Clip>("xunhuandonghua_tolvekdebaozang");
  Figure& tolvek = _scene->slot("qiu.portrait").make<Figure>("H028", 1.55f);
  tolvek.setFace("sly", "smirk");
  // Both looks of an orb get the same picture; spin() later chooses which one is visible.
  eachOrb([](Clip& orb, int number) {
    for (const char* look : {"normal", "blurry"})
      orb.clip("ball").child<Cutout>(look).setCutout(kOrbs[static_cast<std::size_t>(number) - 1]);
  });
  // These frames belong to the opening, which starts at 300; the idle scene stops at 50 and
  // doesn't reach them. The orbs blur at speed 20, or at 40 if the player has tapped.
  _scene->atFrame(321.0f, [this] {
    _orbSpeed = 20;
    spin(_orbSpeed * (_spedUp ? kFastRun : 1), true);
  });
  // The orbs vanish one frame before the result takes over.
  _scene->atFrame(345.0f, [this] { showOrbs(false); });
  _scene->atFrame(346.0f, [this] { skipOpenAnim(_pack); });

  // The order in depth matters: the cover "seen" lies at 190 behind this clip, so the result's
  // buttons take taps, while the cover "faster" lies at 250 in front of it.
  _result = &view().add(std::make_unique<Clip>("yeqian_tolvekbaozangload"), 200);
  _result->setPosition(view().size().width / 2, view().size().height / 2);
  _result->stop();
  _result->setVisible(false);
  onTap(_result->clip("reward_panel").slot("reward_bg"), [this] { closeOrShowPacks(); });
  resetMainAnimInfo();
}

void ClubTolvekMainMediator::eachOrb(const std::function<void(Clip&, int)>& work) {
  // Each layer has its own orbs 1 to 5, so the work runs ten times and gets each number twice.
  for (const char* layer : {"qiu.up_panel.ball_", "qiu.down_panel.ball_"})
    for (int number = 1; number <= 5; ++number) work(_scene->clip(numbered(layer, number)), number);
}

void ClubTolvekMainMediator::spin(float speed, bool blurred) {
  eachOrb([=](Clip& orb, int) {
    orb.setSpeed(speed);
    // The inner clip rests on its first frame; only the outer clip, which carries the orb, gets
    // the speed.
    orb.clip("ball").gotoAndStop(1.0f);
    orb.clip("ball").child("normal").setVisible(!blurred);
    orb.clip("ball").child("blurry").setVisible(blurred);
  });
}

void ClubTolvekMainMediator::showOrbs(bool shown) {
  for (const char* layer : {"qiu.up_panel", "qiu.down_panel"}) _scene->slot(layer).setVisible(shown);
}

/// Puts the orbs around Tolvek back to where they are while no pack opens.
void ClubTolvekMainMediator::resetMainAnimInfo() {
  eachOrb([](Clip& orb, int number) { orb.play(kStarts[static_cast<std::size_t>(number) - 1]); });
  // Kept in step with spin(), because a tap during the opening multiplies this field.
  _orbSpeed = 1;
  spin(1, false);
  _scene->setSpeed(1);
  showOrbs(true);
  for (const char* part : {"dest", "qiu"}) {
    Node& node = _scene->slot(part);
    node.stopActions();
    node.setScale(1);
    // Takes back the move of runOpenAnim(). After a skipped animation nothing has moved, and
    // without the check each result would push the scene 30 to the right and 20 down in these
    // coordinates.
    if (_isClose) node.setPosition(node.position() - kCloser);
  }
  _isClose = false;
  // The frame at which the idle scene stands still, and the first one of the opening animation.
  constexpr int kIdleFrame = 50, kOpeningFrame = 300;
  // A new scene, or one that comes from the opening, plays up to the idle frame. After a skipped
  // animation it already rests there and is just set to it, so it doesn't start again.
  if (_scene->currentFrame() == 1 || _scene->currentFrame() >= kOpeningFrame)
    _scene->playTo(static_cast<float>(kIdleFrame), 1.0f);
  else
    _scene->gotoAndStop(static_cast<float>(kIdleFrame));
  view().child<CheckBox>("main.skip_btn").setOn(_system.isSkipAnim());
  showSaying();
}

Node& ClubTolvekMainMediator::cover(const char* name, std::function<void()> tapped) {
  // Replaces a cover of the same name, so that there is at most one. finishOpening() relies on
  // this to give "seen" a new handler.
  uncover(name);
  auto& cover = view().make<Button>("", Button::Style::Bare);
  cover.setKey(Key::Space);
  // The default depth lies in front of the result; callers that need the result's buttons lower it
  // through the returned node.
  cover.setName(name).setSize({1386, 852}).setAnchor({0.5f, 0.5f}).setZ(250);
  cover.setPosition(view().size().width / 2, view().size().height / 2);
  onTap(cover, std::move(tapped));
  return cover;
}

void ClubTolvekMainMediator::uncover(const char* name) {
  // A missing cover is fine: finishOpening() removes "faster" whether or not a tap has done so.
  if (Node* cover = view().find(name)) cover->remove();
}

void ClubTolvekMainMediator::runOpenAnim(const TolvekPack& pack) {
  if (_running) return;
  get<Audio>().play("Se_Alert_Baozang");
  _running = true;
  _spedUp = false;
  // The handler at frame 346 was attached in buildScene() and knows no pack, so it takes it from
  // this field.
  _pack = pack;
  child("main.pop_bg").setVisible(false);
  _orbSpeed = 10;
  spin(_orbSpeed, false);
  for (const char* part : {"dest", "qiu"})
    _scene->slot(part).run(together({moveBy(0.1f, kCloser), scaleTo(0.1f, 1.1f)}));
  // Tells resetMainAnimInfo() that the scene has moved and must be moved back.
  _isClose = true;
  _scene->playOnce(300.0f);
  // The first tap doubles the scene and the orbs and removes the cover. _spedUp carries the wish
  // on to frame 321 and to the result.
  cover("faster", [this] {
    uncover("faster");
    _spedUp = true;
    _scene->setSpeed(kFastRun);
    eachOrb([this](Clip& orb, int) { orb.setSpeed(_orbSpeed * kFastRun); });
  });
}

void ClubTolvekMainMediator::skipOpenAnim(TolvekPack pack) {
  // Sorts a copy, as the pack is passed by value; _pack keeps its order.
  ClubTolvekSystem::sortQualityList(pack.gemsQualityList);
  showOrbs(false);
  child("main.pop_bg").setVisible(false);
  // Needed here too, because a skipped animation doesn't pass through runOpenAnim().
  _running = true;
  // Remembered for this result: it sets the label and the button for the next pack, and decides
  // whether closing leads to the record.
  _leftAfter = _system.getTolvek().getLeaveOpenCount();
  // This cover takes taps beside the buttons of the result, so that they don't reach the screen behind it.
  cover("seen", [] {}).setZ(190);

  // Removes the handlers of the last result before new ones are added; otherwise they would run
  // again with the old pack.
  _frames.clear();
  prepareGems(pack);
  prepareRewards(pack);
  prepareButtons();
  darken(true);
  _result->setVisible(true);
  // A tap during the scene counts for the result as well, which then starts at speed 3 and needs
  // no cover to speed it up.
  setResultSpeed(_spedUp ? kFastResult : 1);
  _result->clip("ball_panel").playOnce();
  _result->playOnce(16.0f);
  if (_spedUp) return;
  cover("faster", [this] {
    uncover("faster");
    setResultSpeed(kFastResult);
  });
}

/// Prepares the clip in which one orb after the other bursts into its gem.
void ClubTolvekMainMediator::prepareGems(const TolvekPack& pack) {
  Clip& balls = _result->clip("ball_panel");
  for (int place = 1; place <= 5; ++place) {
    const auto index = static_cast<std::size_t>(place) - 1;
    // The list has been sorted by skipOpenAnim(), and must hold five qualities, one for each orb.
    const int quality = pack.gemsQualityList[index];
    Clip& burst = balls.clip(numbered("boom_", place));
    balls.slot(numbered("gems_", place)).removeChildren();
    burst.child<Cutout>("ball").setCutout(kOrbs[index]);
    burst.gotoAndStop(1.0f);
    atFrame(balls, kBursts[index], [&burst] { burst.playOnce(); });
    atFrame(balls, kSounds[index], [this, quality] { _system.playOpenGemsAudio(quality); });
    // Tied to the burst's own clip and not to the panel, so the gem appears at the same moment of
    // each burst.
    atFrame(burst, 21, [this, place, quality] { showGem(place, quality); });
  }
}

void ClubTolvekMainMediator::prepareRewards(const TolvekPack& pack) {
  Clip& rewards = _result->clip("reward_panel");
  rewards.gotoAndStop(1.0f);
  // The handler copies the pack, since the reference ends with skipOpenAnim(), long before frame
  // 86. Until then the panel rests on its first frame.
  atFrame(*_result, 86, [this, pack, &rewards] {
    fillRewards(pack);
    rewards.playOnce();
  });
}

void ClubTolvekMainMediator::prepareButtons() {
  Clip& buttons = _result->clip("button_panel");
  buttons.setVisible(false);
  // The slots outlive the result, so labels and buttons of the previous one are cleared before new
  // ones are made.
  for (const char* slot :
       {"btn_continue", "leave_time_title", "btn_reopen", "leave_num", "free_time_title", "free_time"})
    buttons.slot(slot).removeChildren();
  buttons.slot("leave_time_title")
      .make<Label>(text("TolVek_Packs") + ": " + std::to_string(_leftAfter), Skin::text("text outlined"));
  Node& next = buttons.slot("btn_continue").add(child("btn_next").clone());
  next.setVisible(true).setAnchor({0.5f, 0.5f}).setGray(_leftAfter < 1);
  // The tap does nothing before finishOpening() has cleared _running. The result must be closed
  // before the next request, so that the scene is idle again when the new pack arrives.
  onTap(next, [this] {
    if (_running) return;
    closeResult();
    openPack(true);
  });
  buttons.playOnce();
  // The clip has been running unseen; at this frame the buttons appear and the opening counts as
  // finished.
  atFrame(*_result, 105, [this, &buttons] {
    buttons.setVisible(true);
    finishOpening();
  });
}

void ClubTolvekMainMediator::atFrame(Clip& clip, float frame, std::function<void()> work) {
  // Keeping what onFrame() returns in one list lets a single clear() drop the handlers of the
  // whole result.
  _frames.push_back(clip.onFrame(frame, std::move(work)));
}

void ClubTolvekMainMediator::setResultSpeed(float speed) {
  Clip& balls = _result->clip("ball_panel");
  _result->setSpeed(speed);
  balls.setSpeed(speed);
  // The bursts get the speed one by one, so that they stay in time with the panel that starts
  // them. The panels of rewards and buttons keep their own speed.
  for (int place = 1; place <= 5; ++place) balls.clip(numbered("boom_", place)).setSpeed(speed);
}

void ClubTolvekMainMediator::showGem(int place, int quality) {
  Node& gem = _result->clip("ball_panel").slot(numbered("gems_", place));
  gem.removeChildren();
  // Only purple and better gems get a light behind them, and orange has its own. The light is made
  // first, so the gem's picture is added after it.
  if (quality >= static_cast<int>(GemQuality::purple)) {
    Clip& light = gem.make<Clip>(quality == static_cast<int>(GemQuality::orange) ? "chengguang_tolvekbaozangload"
                                                                                 : "ziguang_tolvekbaozangload");
    light.setScale(1.25f);
    light.setSpeed(0.5f);
  }
  gem.make<Sprite>(Pictures::icon(_system.getTolvek().getGemItem(quality), 84));
}

void ClubTolvekMainMediator::fillRewards(const TolvekPack& pack) {
  Node& panel = _result->clip("reward_panel").slot("reward_bg");
  const Rewards rewards = _system.getTolvek().getRewards(pack);
  // Moves fewer than three rewards to the middle.
  const float shift = 60 * (3 - static_cast<float>(std::min<std::size_t>(rewards.size(), 3)));
  // The panel has three places. The shift above is 120 for one reward, 60 for two and 0 from three
  // on; rewards after the third don't appear here.
  for (int place = 1; place <= 3; ++place) {
    Node &icon = panel.child(numbered("icon_", place)), &number = panel.child(numbered("num_", place));
    icon.removeChildren();
    number.removeChildren();
    // The place was emptied before this check, so nothing of an earlier pack remains in it.
    if (place > static_cast<int>(rewards.size())) continue;
    const Reward& reward = rewards[static_cast<std::size_t>(place) - 1];
    icon.add(get<IconFactory>().createRewardIcon(reward, {.showAmount = false, .size = 68}))
        .setAnchor({0.5f, 0.5f})
        .setPosition(shift, 0);
    number.make<Label>("×" + GameStyle::amountText(reward.amount), Skin::text("number")).setPosition(shift, 0);
  }
}

void ClubTolvekMainMediator::finishOpening() {
  // Cleared before refresh(), which would otherwise return early and leave out the new rewards.
  _running = _spedUp = _opens = false;
  refresh();
  uncover("faster");
  child("tip_text").setVisible(true);
  // Replaces the cover that swallowed taps during the animation: from now on a tap beside the
  // buttons closes the result.
  cover("seen", [this] { closeOrShowPacks(); }).setZ(190);
}

/// Darkens the screen behind the result, and hides nodes of which the result has its own.
void ClubTolvekMainMediator::darken(bool dark) {
  child("night").setVisible(dark);
  for (const char* part : {"main.leave_time_title", "main.leave_times", "main.button_open"})
    child(part).setVisible(!dark);
}

void ClubTolvekMainMediator::closeOrShowPacks() {
  // Both the cover and the background of the rewards lead here, so a tap that comes too early or
  // after closing is ignored.
  if (_running || !_result->visible()) return;
  closeResult();
  // After the last pack the record opens by itself. closeResult() leaves _leftAfter alone, so it
  // still belongs to this result.
  if (_leftAfter < 1) popup(kClubTolvekRecordView);
}

void ClubTolvekMainMediator::closeResult() {
  child("tip_text").setVisible(false);
  uncover("seen");
  // Dropped before the clip stops, so no handler of this pack can run later.
  _frames.clear();
  _result->stop();
  _result->setVisible(false);
  darken(false);
  // Shows the orbs again, moves the scene back and sets it to its idle frame, ready for the next
  // opening.
  resetMainAnimInfo();
}

}  // namespace qel
