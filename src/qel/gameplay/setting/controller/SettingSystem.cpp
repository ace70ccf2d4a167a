/*
 * Reads and changes the player's settings and sends those that the server keeps. Sound switches go
 * to Audio; the music, touch effect and battle settings go to local storage. Changes of looks and
 * feedback are requests whose success sends an event and shows a tip. Gift codes take a longer
 * way: the answer only tells whether a code was accepted, and its outcome comes later as a push.
 * `_codesOut` counts the codes in between and keeps the waiting indicator on.
 */
#include "config/ConfigReader.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/WaitingHandler.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/setting/api.h"
#include "qel/gameplay/setting/service/SettingService.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::setting;

namespace {

// Battle speeds in tenths.
constexpr int kSlowest = 10, kFastest = 40;
// All players on a device share the music. The settings below are kept for each player.
constexpr const char* kMusic = "setting_bgmusic";
// Keys of the player's settings: whether touches show no sparks, and the beginning of the keys for battles.
constexpr const char *kTouch = "_setting_touch", *kBattle = "_battle_";

}  // namespace

SettingSystem::SettingSystem(Client& client) : Actor(client) {
  get<SettingService>().listenCDKEyExchange(bind([this](const Value& push) {
    // The code is counted off before the event goes out, so the indicator for the last code is
    // gone when listeners show the outcome.
    codeAnswered();
    dispatch(EVT_CDKEY_EXCHANGE_SUCCESS, readFields<CodeOutcome>(push));
  }));
  // Once the member frame has been seen it is put on without a further question, with a tip of its
  // own.
  mapEvent(EVT_HEAD_FRAME_SEEN, [this](const std::string& frame) {
    if (frame == world().config().constant("MemberFrameId").text()) requestChangeHeadFrame(frame, text("Member_TIP01"));
  });
}

// --- this device

void SettingSystem::setMusicOff(bool isOff) { get<Audio>().setOff(AudioType::Music, isOff); }
void SettingSystem::setSoundEffectOff(bool isOff) { get<Audio>().setOff(AudioType::Effect, isOff); }
bool SettingSystem::isMusicOff() const { return get<Audio>().isOff(AudioType::Music); }
bool SettingSystem::isSoundEffectOff() const { return get<Audio>().isOff(AudioType::Effect); }

void SettingSystem::setTouchEffectOff(bool isOff) { notesOf(client()).set(kTouch, isOff); }
bool SettingSystem::isTouchEffectOff() const { return notesOf(client()).boolean(kTouch); }

std::string SettingSystem::getCurBGMusicId() const {
  const Value& list = world().config().constant("Music_PlayList");
  const std::string chosen = client().storage().text(kMusic);
  // A stored id counts only while it is on the list. With nothing stored, or with music that has
  // been taken off the list, the first entry is used, so the list must not be empty.
  for (const Value& id : list.items())
    if (id.text() == chosen) return chosen;
  return list.at(0).text();
}

void SettingSystem::nextBGMusic() {
  const Value& list = world().config().constant("Music_PlayList");
  // The search ends because getCurBGMusicId returns an id from this same list. After the last
  // entry the first follows: with three entries, place 2 gives (2 + 1) % 3 = 0.
  std::size_t place = 0;
  while (list.at(place).text() != getCurBGMusicId()) ++place;
  const std::string next = list.at((place + 1) % list.size()).text();
  client().storage().set(kMusic, next);
  get<Audio>().playMusic(next);
}

/// A kind of battle without settings of its own takes those that were last chosen in any kind.
BattleSetting SettingSystem::getBattleSetting(std::string_view kind) const {
  const LocalStorage kept = notesOf(client());
  const std::string all = kBattle, own = all + std::string(kind);
  // Looks under the key of this kind, then under the shared key, and falls back to the slowest
  // speed.
  const int tenths = kept.integer(own + "_speed", kept.integer(all + "_speed", kSlowest));
  // The limits apply on reading, so any stored number gives a speed from 1 to 4: 15 becomes 1.5
  // and 55 becomes 4.
  return {std::clamp(tenths, kSlowest, kFastest) / 10.0, kept.boolean(own + "_auto", kept.boolean(all + "_auto"))};
}

void SettingSystem::setBattleSetting(std::string_view kind, std::optional<double> speed, std::optional<bool> isAuto) {
  const std::string all = kBattle, own = all + std::string(kind);
  // Each choice is written twice, for its own kind and under the shared key that getBattleSetting
  // falls back to.
  for (const std::string& key : {own, all}) {
    // Speeds are stored as whole tenths. The added half rounds to the nearest one, where a plain
    // cast would cut 14.99 down to 14.
    if (speed) notesOf(client()).set(key + "_speed", static_cast<int>(*speed * 10 + 0.5));
    if (isAuto) notesOf(client()).set(key + "_auto", *isAuto);
  }
}

// --- the server

void SettingSystem::requestChangeHeadImg(const std::string& headImg) {
  get<SettingService>().ask(kChangeHeadImg, {headImg}, bind([this](const Nothing&) {
                              dispatch(EVT_CHANGEHEADIMG_SUCC);
                              showTip(text("Setting_Tip5"));
                            }));
}

void SettingSystem::requestChangeHeadFrame(const std::string& headFrame, const std::string& tip) {
  // `tip` is captured by value because the answer comes after this call has returned.
  get<SettingService>().ask(kChangeHeadFrame, {headFrame}, bind([this, tip](const Nothing&) {
                              dispatch(EVT_CHANGEHEADIMG_SUCC);
                              showTip(tip.empty() ? text("Frame_UI1") : tip);
                            }));
}

void SettingSystem::requestChangeBg(const std::string& background) {
  get<SettingService>().ask(kChangeBackground, {background}, bind([this](const Nothing&) {
                              dispatch(EVT_CHANGEHEBG_SUCC);
                              showTip(text("Setting_BackgroundChanged"));
                            }));
}

void SettingSystem::requestBugFeedback(const std::string& question) {
  get<SettingService>().ask(kBugFeedback, {question}, bind([this](const Nothing&) {
                              dispatch(EVT_BUGFEEDBACK_SUCC);
                              showTip(text("Setting_Tip6"));
                            }));
}

void SettingSystem::requestCDKEyExchange(const std::string& content) {
  // Only the first open code starts the indicator; further ones just raise the count.
  if (_codesOut++ == 0) _waiting = client().gameServer().getWaitingHandler().wait();
  const auto answered = bind([this](const Value& answer) {
    // After a refusal no push with an outcome follows.
    if (!Service::succeeded(answer)) codeAnswered();
  });
  // The request's own indicator is hidden, because the one above has to last beyond the answer
  // until the push. Each code must leave the count once, or the indicator would stay.
  get<SettingService>().send(kExchangeCode, {content}, answered, bind([this] { codeAnswered(); }),
                             Service::Waiting::Hidden);
}

/// Hides the waiting indicator when no other code is waiting for its outcome.
void SettingSystem::codeAnswered() {
  // With two codes out, the first outcome only lowers the count to 1 and the second ends the
  // indicator. The test for above 0 keeps a push without a counted code from making the count
  // negative.
  if (_codesOut > 0 && --_codesOut == 0) _waiting.disconnect();
}

void SettingSystem::requestOpenMiddleBox() {
  get<SettingService>().ask(kOpenGiftBox, {"mid"}, bind([this](const OpenedBox& box) {
                              popup(kGetRewardView, {.rewards = box.rewards.read()});
                            }));
}

}  // namespace qel
