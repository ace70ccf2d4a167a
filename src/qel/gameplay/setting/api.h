#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The settings: sound, looks, name and gift codes. They open from the player's head on the home screen.
inline constexpr Popup<> kSettingView{"settingView"};
inline constexpr Popup<> kChangeNameView{"changeNameView"};
inline constexpr Popup<> kCDKeyView{"CDKeyView"};
inline constexpr Popup<> kFeedbackView{"feedbackView"};

/// The player's head or its frame has changed.
inline constexpr Event<> EVT_CHANGEHEADIMG_SUCC{"EVT_CHANGEHEADIMG_SUCC"};
/// The background of the home screen has changed.
inline constexpr Event<> EVT_CHANGEHEBG_SUCC{"EVT_CHANGEHEBG_SUCC"};
inline constexpr Event<> EVT_BUGFEEDBACK_SUCC{"EVT_BUGFEEDBACK_SUCC"};

/// What became of a gift code; `status` is a CodeStatus of protocol/setting.h.
struct CodeOutcome {
  int status = 0;
  Rewards rewards;
  std::string frameId;
  FIELDS(status, rewards, frameId)
};
inline constexpr Event<CodeOutcome> EVT_CDKEY_EXCHANGE_SUCCESS{"EVT_CDKEY_EXCHANGE_SUCCESS"};

/// The kinds of battles that each remember their own speed and auto play.
struct SettingBattleTypes {
  static constexpr std::string_view kNormalStage = "NormalStage", kSpStage = "SpStage", kArena = "Arena",
                                    kMyth = "Myth", kPractice = "Practice", kRUX = "RUX", kClubBoss = "ClubBoss",
                                    kTeamBattle = "TeamBattle";
  static constexpr std::string_view kAll[] = {kNormalStage, kSpStage, kArena,    kMyth,
                                              kPractice,    kRUX,     kClubBoss, kTeamBattle};
};
struct BattleSetting {
  double speed = 1;
  bool isAuto = false;
};

/// The player's settings. Those for sound, touch effect and battles stay on this device, looks are saved on the server.
class SettingSystem : public Actor {
 public:
  explicit SettingSystem(Client& client);

  void setMusicOff(bool isOff);
  void setSoundEffectOff(bool isOff);
  bool isMusicOff() const;
  bool isSoundEffectOff() const;
  /// The touch effect lets stars fly from each touch. Each player on a device has his own setting.
  void setTouchEffectOff(bool isOff);
  bool isTouchEffectOff() const;

  /// The music of the home screen: a sound id of the constant "Music_PlayList".
  std::string getCurBGMusicId() const;
  /// Plays the next music on the list, from now on always.
  void nextBGMusic();

  BattleSetting getBattleSetting(std::string_view kind) const;
  /// Values that are not given stay as they were.
  void setBattleSetting(std::string_view kind, std::optional<double> speed, std::optional<bool> isAuto = {});

  void requestChangeHeadImg(const std::string& headImg);
  /// `tip` is shown on success instead of the usual text.
  void requestChangeHeadFrame(const std::string& headFrame, const std::string& tip = {});
  void requestChangeBg(const std::string& background);
  void requestBugFeedback(const std::string& question);
  /// The outcome comes as EVT_CDKEY_EXCHANGE_SUCCESS; until then the waiting indicator shows.
  void requestCDKEyExchange(const std::string& content);
  void requestOpenMiddleBox();

 private:
  void codeAnswered();
  // Gift codes that wait for their outcome.
  int _codesOut = 0;
  // The waiting indicator for all these codes.
  Connection _waiting;
};

}  // namespace qel
