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

/// Shows the events of a battle as movements, numbers, sounds and effects. The state of the battle is in BattleModel;
/// an event without a handler here changes nothing on the screen.
class BattleShow : public Actor {
 public:
  struct Context {
    const BattleModel& model;
    BattleGroundLayer& ground;
    BattleScreenEffectLayer& screen;
    BattleClock& clock;
    BattleBubbles& bubbles;
    std::string ownPlayer;
    // The position of a player's energy on the screen; nothing while it is hidden.
    std::function<std::optional<Vec2>(std::string_view player)> energyPosition;
    // Called when a combo has completed a recipe. `own`: it is the player's; `left`: its fighter stands on the left.
    std::function<void(int recipe, bool own, bool left)> noteRecipe;
  };
  BattleShow(Client& client, Context stage);

  /// `isKnown`: the model knows the event. An event that nobody knows gives a line in the log, once.
  void show(const Timeline& line, const RecordedEvent& event, bool isKnown);
  /// Every frame.
  void advance() { _skel.advance(); }
  /// Forgets all skills that were running, after a skip.
  void forget();
  /// The end of the battle: the winners cheer.
  void celebrateWinners();

 private:
  struct Handlers;

  /// False for an event that it does not know.
  bool handle(const Timeline& line, const RecordedEvent& event);
  void spawn(const record::SpawnUnit& event);
  void beginSkill(BattleRoleObject& role, const record::BeginSkill& event);
  void endSkill(BattleRoleObject& role, const record::EndSkill& event);
  /// A skill is over for everybody whom it has hit: their figures are reset.
  void resetTargets(RunId act);
  void endSkillsOf(BattleRoleObject& role);
  /// The fighter becomes a target of a skill, or with removeFlags() is one no longer.
  void addFlags(const BattleRoleObject& role, const record::AddRoles& event);
  void removeFlags(const BattleRoleObject& role, const record::AddRoles& event);
  void hurt(BattleRoleObject& role, const record::Hurt& event);
  void slowDownLastHit(const BattleRoleObject& role);
  void heal(BattleRoleObject& role, double amount);
  /// Shows the name of a buff that begins, or of a skill that takes buffs away, and plays its sound.
  void announceBuff(BattleRoleObject& role, const std::vector<std::string>& displays);
  std::string wordingOf(const std::string& key);
  void playEffect(BattleRoleObject& role, const record::PlayVFX& event);
  void playSoundAndShake(const record::PlayVFX& event);
  void fall(BattleRoleObject& role);
  /// Lets energy fly from a point to where the player's energy is shown.
  void sendEnergy(Vec2 from, std::string_view player);
  void flee(BattleRoleObject& role, double duration);
  void combo(const BattlePlayerModel& player, const record::Combo& event);
  void wave(const BattlePlayerModel& player, const record::WaveComing& event);
  const GroundMapper& mapper() const { return _context.ground.mapper(); }
  BattleNumbers& numbers() { return _context.ground.numbers(); }
  bool isLastOfItsSide(const BattleRoleObject& role) const;
  void play(std::string_view sound) const;
  /// Plays a sound, unless it has just been played: twelve healings at once sound like one.
  void playOnce(std::string_view sound);
  /// Shows the text of a key over a fighter, unless the same one has just been shown there.
  void sayOnce(BattleRoleObject& role, const char* key, Color color);
  /// Whether this sound or text may come again, `pause` milliseconds of battle time after the last one. If so, it
  /// counts as coming now.
  bool mayRepeat(std::string_view what, double pause);

  Context _context;
  BattleSkillActions _actions;
  BattleRoleSkelHandler _skel;
  Connection _animated;
  // Battle time at which each sound or word came last.
  std::map<std::string, double, std::less<>> _last;
  // Unknown events that are in the log already.
  std::set<std::string> _unknown;
};

}  // namespace qel
