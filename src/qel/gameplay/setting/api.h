#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Sound, looks, name, gift codes; opens from the player's head in the foyer.
inline constexpr Popup<> kSettingView{"settingView"};
inline constexpr Popup<> kChangeNameView{"changeNameView"};
inline constexpr Popup<> kCDKeyView{"CDKeyView"};
inline constexpr Popup<> kFeedbackView{"feedbackView"};

/// The head or its frame is another one now.
inline constexpr Event<> EVT_CHANGEHEADIMG_SUCC{"EVT_CHANGEHEADIMG_SUCC"};
/// The foyer looks out on another place.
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

/// The kinds of battles that remember their own speed and whether heroes fight by themselves.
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

/// What the player has set. Sounds, stars and battle habits belong to this device, looks to the player.
class SettingSystem : public Actor {
 public:
  explicit SettingSystem(Client& client);

  void setMusicOff(bool isOff);
  void setSoundEffectOff(bool isOff);
  bool isMusicOff() const;
  bool isSoundEffectOff() const;
  /// Paper stars under the finger; each player of a device decides alone.
  void setTouchEffectOff(bool isOff);
  bool isTouchEffectOff() const;

  /// What plays in the foyer: a sound id of the constant "Music_PlayList".
  std::string getCurBGMusicId() const;
  /// The next one on the list plays from now on.
  void nextBGMusic();

  BattleSetting getBattleSetting(std::string_view kind) const;
  /// What is not given stays as it was.
  void setBattleSetting(std::string_view kind, std::optional<double> speed, std::optional<bool> isAuto = {});

  void requestChangeHeadImg(const std::string& headImg);
  /// `tip` in place of the usual one.
  void requestChangeHeadFrame(const std::string& headFrame, const std::string& tip = {});
  void requestChangeBg(const std::string& background);
  void requestBugFeedback(const std::string& question);
  /// The outcome comes as EVT_CDKEY_EXCHANGE_SUCCESS; until then the player waits.
  void requestCDKEyExchange(const std::string& content);
  void requestOpenMiddleBox();

 private:
  void codeAnswered();
  int _codesOut = 0;
  // For the outcomes of all codes that are out.
  Connection _waiting;
};

}  // namespace qel
