#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/skill/SkillRecords.h"
#include "qel/battle/view/BattleBubbles.h"
#include "qel/battle/view/BattleClock.h"
#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleModel.h"
#include "qel/battle/view/BattleRoleSkelHandler.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"

namespace qel {

/// Turns what happens in a battle into what can be seen, heard and felt. How things stand is in the model already; an
/// event that this does not know changes nothing here.
class BattleShow : public Actor {
 public:
  struct Stage {
    const BattleModel& model;
    BattleGroundLayer& ground;
    BattleScreenEffectLayer& screen;
    BattleClock& clock;
    BattleBubbles& bubbles;
    std::string ownPlayer;
    // Where the energy of a player is, on the screen; nothing while it is hidden.
    std::function<std::optional<Vec2>(std::string_view player)> lantern;
    // What the prices in a row have completed, and for whom.
    std::function<void(int recipe, bool own, bool left)> noteRecipe;
  };
  BattleShow(Client& client, Stage stage);

  /// `isKnown` events only the model has to know: the others give a line in the log, once.
  void show(const Timeline& line, const RecordedEvent& event, bool isKnown);
  /// Every frame.
  void advance() { _skel.advance(); }
  /// What was under way is over: after a skip.
  void forget();
  /// Whoever has won is pleased.
  void bow();

 private:
  struct Handlers;

  /// False for an event that it does not know.
  bool handle(const Timeline& line, const RecordedEvent& event);
  void spawn(const record::SpawnUnit& event);
  void beginSkill(BattleRoleObject& role, const record::BeginSkill& event);
  void endSkill(BattleRoleObject& role, const record::EndSkill& event);
  /// Whoever had a role in that skill has none any more.
  void dismiss(WorkId act);
  void endSkillsOf(BattleRoleObject& role);
  void mark(const BattleRoleObject& role, const record::AddRoles& event);
  void unmark(const BattleRoleObject& role, const record::AddRoles& event);
  void hurt(BattleRoleObject& role, const record::Hurt& event);
  void finale(const BattleRoleObject& role);
  void heal(BattleRoleObject& role, double amount);
  /// How a buff shows that begins, or one that takes others away.
  void announceBuff(BattleRoleObject& role, const std::vector<std::string>& displays);
  std::string wordingOf(const std::string& key);
  void playEffect(BattleRoleObject& role, const record::PlayVFX& event);
  void besides(const record::PlayVFX& event);
  void fall(BattleRoleObject& role);
  /// Light on its way to a player's lantern.
  void sendLight(Vec2 from, std::string_view player);
  void flee(BattleRoleObject& role, double duration);
  void combo(const BattlePlayerModel& player, const record::Combo& event);
  void wave(const BattlePlayerModel& player, const record::WaveComing& event);
  const GroundMapper& mapper() const { return _stage.ground.mapper(); }
  BattleNumbers& numbers() { return _stage.ground.numbers(); }
  bool isLastOfItsSide(const BattleRoleObject& role) const;
  void play(std::string_view sound) const;
  /// So that twelve healings at once sound like one, and nine blocked hits say it once.
  void playOnce(std::string_view sound);
  void sayOnce(BattleRoleObject& role, const char* key, Color color);
  bool mayRepeat(std::string_view what, double pause);

  Stage _stage;
  BattleSkillActions _actions;
  BattleRoleSkelHandler _skel;
  Connection _animated;
  // When it was heard or said.
  std::map<std::string, double, std::less<>> _last;
  // Events that were reported already.
  std::set<std::string> _unknown;
};

}  // namespace qel
