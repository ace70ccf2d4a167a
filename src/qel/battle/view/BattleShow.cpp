/*
 * Turns the recorded events of a battle into what is seen and heard. show() hands an event to
 * handle(), which chooses by the timeline's id between the tables for the battle, a player and a
 * fighter. A skill is framed by two events: beginSkill() enters an action under its run id, the
 * flag events fill in its targets, hurt() reads its cost and scraps, and endSkill() undoes what
 * the entrance did to stage and camera. The model is only read here. Sounds and words that come
 * too often are held back by mayRepeat(), which counts in battle time.
 */
#include "qel/battle/view/BattleShow.h"

#include <algorithm>

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/RichText.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/battle/core/ScriptRecords.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/BuffLook.h"
#include "qel/battle/view/RecordHandlers.h"
#include "qel/battle/view/TotalDmgWidget.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

const Log kShowLog("battle");
constexpr Color kPaper = Color::hex(0xFFE0B0);
// An effect that is a mere text above a fighter. BattleNumbers shows that text, so that it covers no numbers.
constexpr const char* kFloatingWords = "piaozi_toudingpiaozi";
// How far the camera moves towards the targets of a unique skill, in pixels, and how much it zooms.
constexpr float kLean = 22, kCloser = 1.07f;
// Milliseconds before the same sound, word or shout may come again.
constexpr double kSameSound = 90, kSameWord = 700, kSameShout = 3000;

/// How heavy a hit is, from 0 to 1. A hit that takes a third of the fighter's health is as heavy as can be.
float weightOf(double amount, double hpMax) {
  return hpMax > 0 ? static_cast<float>(std::clamp(amount / hpMax * 3, 0.0, 1.0)) : 0;
}

}  // namespace

// The handler of animation events refers to the same _actions that beginSkill() and the flag
// events fill, so it sees a skill's current targets and blockers.
BattleShow::BattleShow(Client& client, Context stage)
    : Actor(client),
      _context(std::move(stage)),
      _skel(_context.ground, _actions,
            [this](std::string_view sound, double chance) {
              // A sound that wins the draw still goes through playOnce(), so several fighters with
              // the same animation don't pile it up.
              if (world().random().rand() < chance) playOnce(sound);
            }),
      _animated(_context.ground.animated().connect(
          [this](const AnimationEvent& event, BattleRoleObject& unit) { _skel.handle(event, unit); })) {}

// One table for each kind of subject. They are built once and shared by all shows, so the handlers
// capture nothing and get the show with their subject.
struct BattleShow::Handlers {
  struct OfPlayer {
    BattleShow& show;
    const BattlePlayerModel& player;
  };
  struct OfRole {
    BattleShow& show;
    BattleRoleObject& role;
  };
  RecordHandlers<BattleShow> main;
  RecordHandlers<OfPlayer> player;
  RecordHandlers<OfRole> role;

  Handlers() {
    addFight();
    addScripted();
  }

  void addFight() {
    using namespace record;
    main.on(+[](BattleShow& s, const Ready&) {
      s._context.screen.announce(s.text("Battle_Ready"));
      s.play("Se_Alert_CountDown");
    });
    main.on(+[](BattleShow& s, const GoFighting&) {
      // On a ribbon, which hides nobody who still speaks.
      s._context.screen.announce(s.text("Battle_Go"));
      s.play("Se_Go_Se1");
    });
    main.on(+[](BattleShow& s, const Finish&) { s.celebrateWinners(); });
    main.on(+[](BattleShow& s, const PlayVFX& e) {
      // This effect belongs to no fighter, so it is put on the ground. A loop of 0 counts as 1.
      if (!e.anim.empty()) s._context.ground.addEffectAnim(e.anim, {}, 2, std::max(1, e.loop), false);
      if (!e.richText.empty()) s._context.screen.announce(s.text(e.richText));
      s.playSoundAndShake(e);
    });

    player.on(+[](OfPlayer& p, const WaveComing& e) { p.show.wave(p.player, e); });
    // Does nothing, but makes the event known, so that show() doesn't log it.
    player.on(+[](OfPlayer&, const WaveEntered&) {});
    player.on(+[](OfPlayer& p, const Combo& e) { p.show.combo(p.player, e); });
    // A combo that ends in the normal way shows nothing.
    player.on(+[](OfPlayer& p, const EndCombo& e) {
      if (!e.broken) return;
      // Stands over the interrupted team, because on the other side the hero who interrupts comes in a moment.
      const float aside = p.show._context.ground.mapper().isLeft(p.player.side) ? -235 : 235;
      p.show._context.screen.shout(p.show.text("Battle_Break"), 0.5f, aside);
      p.show.play("clash");
      p.show._context.ground.camera().shake(9);
    });

    role.on(+[](OfRole& r, const BeginSkill& e) { r.show.beginSkill(r.role, e); });
    role.on(+[](OfRole& r, const Perform& e) { r.role.perform(e.anim); });
    role.on(+[](OfRole& r, const EndSkill& e) { r.show.endSkill(r.role, e); });
    role.on(+[](OfRole& r, const Hurt& e) { r.show.hurt(r.role, e); });
    role.on(+[](OfRole& r, const Reflected& e) {
      // Only the word: another event tells the damage.
      if (BattleRoleObject* other = r.show._context.ground.role(e.trgt))
        r.show.sayOnce(*other, "Battle_Reflect", Color::hex(0xA9D8FF));
    });
    role.on(+[](OfRole& r, const Cured& e) { r.show.heal(r.role, e.eft); });
    role.on(+[](OfRole& r, const Absorb& e) { r.show.heal(r.role, e.eft); });
    role.on(+[](OfRole& r, const AddBuff& e) { r.show.announceBuff(r.role, e.disp); });
    role.on(+[](OfRole& r, const ClrBuffs& e) { r.show.announceBuff(r.role, e.disp); });
    role.on(+[](OfRole& r, const Taunted&) {
      r.show.numbers().showWord(r.role.head(), r.show.text("Battle_Taunt"), Color::hex(0xFFDD8C));
    });
    role.on(+[](OfRole& r, const PlayVFX& e) { r.show.playEffect(r.role, e); });
    role.on(+[](OfRole& r, const Speak& e) { r.show._context.bubbles.speak(r.role.id(), e); });
    role.on(+[](OfRole& r, const Emote& e) { r.show._context.bubbles.emote(r.role.id(), e); });
    role.on(+[](OfRole& r, const Die&) { r.show.fall(r.role); });
    role.on(+[](OfRole& r, const InstantDeath& e) {
      // The same arguments as for a critical, deadly hit of full weight in hurt(), though no blow
      // is recorded.
      if (e.deadly) r.role.flinch(1, true, true);
    });
    // The hit wasn't the last one, because its victim is revived. So the slow motion ends.
    role.on(+[](OfRole& r, const Reviving&) {
      r.show._context.clock.slowDown({});
      r.show._context.ground.camera().release();
      // A fighter that was hit during its own skill isn't lying down yet.
      if (r.role.figure().animation() != "down") r.role.switchState("down");
    });
    role.on(+[](OfRole& r, const Revived&) {
      r.role.revive();
      r.show.play("revive");
    });
    role.on(+[](OfRole& r, const Flee& e) { r.show.flee(r.role, e.dur); });
    role.on(+[](OfRole& r, const Expelled& e) {
      r.show.flee(r.role, 500);
      r.role.switchState(e.anim);
    });
    role.on(+[](OfRole& r, const Transfigure&) {
      const BattleRoleModel* model = r.show._context.model.role(r.role.id());
      r.show._context.ground.scraps().burst(r.role.middle(), 26, Color::hex(0xB978F5), 0, 260);
      r.show.play("flip");
      // Read before addRole(), which puts up a new object for the same fighter. From there on the
      // handler uses that object and no longer `r.role`.
      const Vec2 place = r.role.destination();
      BattleRoleObject& changed = r.show._context.ground.addRole(*model);
      changed.followFrom(place);
      changed.flash(Color::hex(0xE58BFF));
    });
    role.on(+[](OfRole& r, const SCard& e) {
      if (e.st == CardStatus::InUse) r.role.flash(Color::hex(0xFFDD8C));
    });
    role.on(+[](OfRole& r, const AddRoles& e) { r.show.addFlags(r.role, e); });
    role.on(+[](OfRole& r, const DelRoles& e) { r.show.removeFlags(r.role, e); });
    role.on(+[](OfRole& r, const NewTarget& e) { r.show.resetTargets(e.act); });
    role.on(+[](OfRole& r, const Protector&) { r.show.sayOnce(r.role, "Battle_Protector", Color::hex(0xA9D8FF)); });
    role.on(+[](OfRole&, const Protege&) {});
    role.on(+[](OfRole& r, const RecRp& e) {
      // A fighter gets rage for an enemy that it has defeated.
      if (e.reason == "killing" && e.raw > 0)
        r.show._context.ground.scraps().splash(r.role.head(), 4, Pictures::icon("rage", 26));
    });
  }

  /// What only scripted battles tell.
  void addScripted() {
    using namespace record;
    role.on(+[](OfRole& r, const MoveWithDur& e) {
      r.role.runTo(r.show.mapper().view(Vec2{static_cast<float>(e.pos.x), static_cast<float>(e.pos.y)}), e.dur);
    });
    role.on(+[](OfRole& r, const Teleport& e) {
      if (e.style == Teleport::Center) r.role.standAt(r.show.mapper().view(Vec2{0, 0.5f}));
      if (e.style == Teleport::Initial) r.role.standAt(r.role.home());
    });
    role.on(+[](OfRole& r, const SetRelPos& e) {
      // The sign chooses the side and the rest is the cell: -3 is cell 3 of side B, 3 is cell 3 of
      // side A.
      const int side = e.cellId < 0 ? kBattleSideB : kBattleSideA;
      r.role.standAt(r.show.mapper().cell(side, std::abs(e.cellId)));
    });
    role.on(+[](OfRole& r, const SetForward& e) { r.role.setForward(e.forward >= 0); });
    role.on(+[](OfRole& r, const DoUnitAct& e) {
      // From 2 on, the repeats become a sequence: a loop of 3 gives three animations in a row. The
      // limit keeps a huge number in a script from filling the memory.
      if (e.loop < 2) return r.role.figure().play(e.act, e.loop < 1);
      constexpr int kMost = 100;
      r.role.perform({.seq = std::vector<Animation>(std::min(e.loop, kMost), Animation{.name = e.act})});
      // The animation belongs to no skill that would end it.
      r.role.endPerformance(false);
    });
    role.on(+[](OfRole& r, const PopBubble& e) { r.show._context.bubbles.speak(r.role.id(), e); });
    role.on(+[](OfRole& r, const PopEmote& e) { r.show._context.bubbles.emote(r.role.id(), e); });
    role.on(+[](OfRole& r, const AddEffect& e) { r.role.addEffect(e); });
    role.on(+[](OfRole& r, const RmEffect& e) { r.role.removeEffect(e.name); });
    role.on(+[](OfRole& r, const RmUnit&) {
      // Has to come before the removal, because ending a skill needs the fighter's object, and
      // nothing else would light the stage again.
      r.show.endSkillsOf(r.role);
      // A copy, because removeRole() destroys `r.role`.
      const std::string id = r.role.id();
      r.show._context.ground.removeRole(id);
    });
    role.on(+[](OfRole& r, const Drop& e) {
      // Fighters on the left side drop nothing that is shown.
      if (r.role.isLeft()) return;
      for (const Drop::Item& item : e.items)
        r.show._context.ground.scraps().splash(r.role.middle(), item.count, Pictures::icon(item.type, 26));
    });
  }
};

void BattleShow::show(const Timeline& line, const RecordedEvent& event, bool isKnown) {
  // Logs a name once per show, however often it comes. A name that the caller knows isn't even
  // remembered.
  if (!handle(line, event) && !isKnown && _unknown.insert(std::string(event.name())).second)
    kShowLog.warn("Nobody knows the event {} of a battle", event.name());
}

// False if no table knows the event. True doesn't mean that something was shown.
bool BattleShow::handle(const Timeline& line, const RecordedEvent& event) {
  static const Handlers handlers;
  if (line.id == kBRMainLine) return handlers.main(*this, event);
  // Comes before the search for the fighter, because that one isn't on the stage until spawn() has
  // put it there.
  if (event.name() == record::SpawnUnit::kName) {
    if (const auto* spawned = event.as<record::SpawnUnit>()) spawn(*spawned);
    return true;
  }
  if (const BattlePlayerModel* player = _context.model.player(line.id)) {
    Handlers::OfPlayer subject{*this, *player};
    return handlers.player(subject, event);
  }
  BattleRoleObject* role = _context.ground.role(line.id);
  // Events may concern a fighter who isn't on the stage. They are dropped, but still count as
  // known if the table has them.
  if (!role) return handlers.role.knows(event.name());
  Handlers::OfRole subject{*this, *role};
  return handlers.role(subject, event);
}

// Drops whatever running skills have left behind, so that later events find no action of an
// earlier moment and the camera is free.
void BattleShow::forget() {
  _actions.clear();
  _skel.forget();
  _context.ground.camera().release();
  _context.screen.total().clear();
}

// With a pause of 90, a sound played at 1000 is refused at 1050 and allowed at 1090. A refusal
// doesn't move the remembered time, so a steady stream still gets through now and then. Sounds,
// words and shouts share one map; the keys of words and shouts begin with the fighter's id.
bool BattleShow::mayRepeat(std::string_view what, double pause) {
  const auto [last, first] = _last.try_emplace(std::string(what), _context.model.time);
  if (!first && _context.model.time - last->second < pause) return false;
  last->second = _context.model.time;
  return true;
}

void BattleShow::play(std::string_view sound) const { get<Audio>().play(sound); }

void BattleShow::playOnce(std::string_view sound) {
  if (mayRepeat(sound, kSameSound)) play(sound);
}

void BattleShow::sayOnce(BattleRoleObject& role, const char* key, Color color) {
  // The id is part of the key, so two fighters may say the same word at once.
  if (mayRepeat(role.id() + key, kSameWord)) numbers().showWord(role.middle(), text(key), color);
}

// --- coming and going

void BattleShow::spawn(const record::SpawnUnit& event) {
  // The model has to know the fighter already. Otherwise nothing appears.
  const BattleRoleModel* model = _context.model.role(event.id);
  if (!model) return;
  BattleRoleObject& role = _context.ground.addRole(*model);
  role.refresh(*model, _context.model.time);
  // Some figures have a way of their own to enter.
  const Value& own = world().config().row<"BattleModel">(event.model)["RefreshType"];
  // The figure's own way goes before the one in the event. With neither, the fighter lands in a
  // puff of paper.
  if (own.has("name")) return role.appear(readFields<record::SpawnAnimation>(own));
  if (event.anim) return role.appear(*event.anim);
  _context.ground.scraps().burst(role.feet(), 14, kPaper, 0, 200);
  playOnce("land");
}

void BattleShow::wave(const BattlePlayerModel& player, const record::WaveComing& event) {
  // Balloons stay until the first card is played, so that the player has time to read them.
  _context.bubbles.keepLast(true);
  const bool rival = player.id != _context.ownPlayer;
  if (player.wave > 1 && rival) {
    // If the former wave fled in the rival's own turn, that turn is over. Otherwise nobody knows yet who begins.
    const std::string& last = _context.model.lastCombo;
    // The last combo tells whose turn it was: if it was the rival's, the text says that the rival
    // has played.
    const bool hasPlayed = !last.empty() && last != _context.ownPlayer;
    _context.screen.announce(text(hasPlayed ? "Battle_NextWave_Played" : "Battle_NextWave"));
    play("drawer");
  }
  if (event.danger > 1 && rival) {
    _context.screen.flash(Color::hex(0xF0513E), 90, 0.9f);
    play("boom");
  }
}

bool BattleShow::isLastOfItsSide(const BattleRoleObject& role) const {
  const auto& roles = _context.ground.roles();
  // Asks the model for the health as well, because a fighter may have lost all of it there while
  // its figure still stands. The fighter itself is left out, since it is the one just hit.
  return std::ranges::none_of(roles, [&](const auto& other) {
    const BattleRoleModel* model = _context.model.role(other->id());
    return other.get() != &role && other->isLeft() == role.isLeft() && other->isLive() && model && model->hp > 0;
  });
}

void BattleShow::flee(BattleRoleObject& role, double duration) {
  // Whoever no longer lives can't run away, and its balloons are left alone.
  if (!role.isLive()) return;
  _context.bubbles.dropWaiting(role.id());
  role.flee(duration);
}

void BattleShow::fall(BattleRoleObject& role) {
  _context.bubbles.removeOf(role.id());
  role.fall();
  _context.ground.scraps().burst(role.middle(), 12, kPaper, 0, 180);
  play("fold");
  // A player gets energy for each own fighter that falls.
  if (const BattleRoleModel* model = _context.model.role(role.id())) sendEnergy(role.middle(), model->owner);
}

void BattleShow::sendEnergy(Vec2 from, std::string_view player) {
  // Nothing flies if the player has no place for energy on the screen. The point is converted
  // because fly() expects world coordinates.
  if (const std::optional<Vec2> to = _context.energyPosition(player))
    _context.screen.fly("energy", _context.ground.effects().toWorld(from), *to);
}

void BattleShow::celebrateWinners() {
  const bool draw = _context.model.end.result == kBattleDraw;
  // The result names the winning side unless it is a draw, so it may be mapped to left or right
  // only after that check.
  const bool leftWon = !draw && _context.ground.mapper().isLeft(_context.model.end.result);
  std::vector<std::string> winners;
  for (const auto& role : _context.ground.roles()) {
    if (draw || role->isLeft() != leftWon) continue;
    role->win();
    winners.push_back(role->id());
  }
  _context.ground.camera().release();
  // The last balloons and shouts would lie under the announcement of the winner.
  _context.bubbles.keepLast(false);
  numbers().endShouts();
  // Confetti if the left side has won. Otherwise the stage darkens, with the winners' ids, or with
  // none after a draw.
  leftWon ? _context.screen.celebrate(text("Battle_Won")) : _context.ground.addGroundBlackCount(winners);
  play(leftWon ? "applause" : "curtain");
}

// --- skills

void BattleShow::beginSkill(BattleRoleObject& role, const record::BeginSkill& event) {
  // Cuts off what follows the first colon: "ASK_H010_A4:main:HERO_H210" becomes "ASK_H010_A4".
  // Without a colon the whole text remains.
  const std::string skill = event.skill.substr(0, event.skill.find(':'));
  const SkillRow& known = world().config().row<SkillRow>(skill);
  BattleRoleSkillAction& action = _actions[event.act];
  // Clears what an earlier skill with the same run id may have left, such as its targets and
  // blockers.
  action = {};
  action.actor = role.id();
  action.cost = known.cost;
  action.scraps = scrapsOf(known.hitEffect);
  // "1#SK_H011_A4": the style of the entrance, 0 for none.
  const int style = std::atoi(event.model.c_str());
  // Plain skills end here. What follows, the darkness, the camera and the total, is undone in
  // endSkill() under the same flag `entrance`.
  if (style == 0) return;
  action.entrance = true;
  // A transformed fighter plays the unique skill of its new form: "ASK_H010_A4:main:HERO_H210".
  const bool isTransformed = std::ranges::count(event.skill, ':') > 1;
  // The row named behind the "#". Without a "#" the search yields npos, and adding 1 wraps it to
  // 0, so the whole text is looked up.
  const auto* other = world().config().find<SkillRow>(event.model.substr(event.model.find('#') + 1));
  const SkillRow& shown = isTransformed && other ? *other : known;
  action.scraps = scrapsOf(shown.hitEffect);
  const BattleRoleModel* model = _context.model.role(role.id());
  // Counted rather than switched, so the skill needs its matching subGroundBlackCount(), also when
  // it is aborted.
  _context.ground.addGroundBlackCount({role.id(), event.trgt});
  _context.ground.speedLines().start(action.scraps.color, role.isLeft() ? 1 : -1);
  // Leans towards the opposite side: 22 pixels to the right for a fighter on the left.
  _context.ground.camera().focusOn({(role.isLeft() ? 1.0f : -1.0f) * kLean, 0}, kCloser);
  _context.screen.showEntrance(style, model ? model->figure : role.id(), text(shown.name), action.scraps,
                               role.isLeft());
  // The total is kept for skills of the left side; hurt() and endSkill() test for the same.
  if (role.isLeft()) _context.screen.total().begin();
  play("showpiece");
}

// The fighter here is the one who gets the flags, not the one who plays the skill.
void BattleShow::addFlags(const BattleRoleObject& role, const record::AddRoles& event) {
  const auto action = _actions.find(event.act);
  if (action == _actions.end()) return kShowLog.debug("Can't match skillAction for {}", event.act);
  for (const std::string& flag : event.roles) action->second.addFlagForRole(role.id(), flag);
  // Takes the target out of the darkness that the entrance has spread, so that one sees who is
  // hit.
  if (action->second.entrance) _context.ground.light(role.id());
}

void BattleShow::removeFlags(const BattleRoleObject& role, const record::AddRoles& event) {
  const auto action = _actions.find(event.act);
  if (action == _actions.end()) return kShowLog.debug("Can't match skillAction for {}", event.act);
  for (const std::string& flag : event.roles) action->second.delFlagForRole(role.id(), flag);
}

void BattleShow::resetTargets(RunId act) {
  const auto action = _actions.find(act);
  if (action == _actions.end()) return;
  // takeTargets() empties the action's list first, so the same fighters aren't reset a second time
  // when the skill ends. A target that has left the stage is passed over.
  for (const auto& [id, flags] : action->second.takeTargets())
    if (BattleRoleObject* target = _context.ground.role(id)) target->tryResetState();
}

void BattleShow::endSkill(BattleRoleObject& role, const record::EndSkill& event) {
  // Any other reason, or none, counts as a normal end: the entrance then runs out by itself.
  const bool aborted = event.reason == "abort" || event.reason == "affected" || event.reason == "finish";
  // Must precede the erasing below, because the targets are stored in the action.
  resetTargets(event.act);
  const auto action = _actions.find(event.act);
  if (action != _actions.end()) {
    if (action->second.entrance) {
      if (aborted) _context.screen.endEntrance();
      _context.ground.subGroundBlackCount();
      _context.ground.camera().release();
      if (role.isLeft()) _context.screen.total().end();
    }
    _actions.erase(action);
  }
  // An older skill may end while the next one plays already.
  const bool playsOther =
      std::ranges::any_of(_actions, [&](const auto& other) { return other.second.actor == role.id(); });
  if (!playsOther) role.endPerformance(aborted);
}

/// For a fighter that is removed while its skills run: otherwise the stage would stay dark.
void BattleShow::endSkillsOf(BattleRoleObject& role) {
  // The ids are collected first, because endSkill() erases from _actions and would spoil the loop
  // over it.
  std::vector<RunId> running;
  for (const auto& [id, action] : _actions)
    if (action.actor == role.id()) running.push_back(id);
  for (const RunId id : running) endSkill(role, {.act = id});
}

// --- blows

void BattleShow::hurt(BattleRoleObject& role, const record::Hurt& event) {
  const BattleRoleModel* model = _context.model.role(role.id());
  // The full damage, even if the fighter had less health left.
  const double amount = std::max(event.raw, event.eft);
  const float weight = weightOf(amount, model ? model->hpMax : 0);
  const auto found = _actions.find(event.act);
  BattleRoleSkillAction* action = found == _actions.end() ? nullptr : &found->second;
  // A hit with a kind of its own isn't a blow by the skill's actor, so nobody strikes for it.
  BattleRoleObject* actor = !action || !event.kind.empty() ? nullptr : _context.ground.role(action->actor);
  // Scraps and numbers fly outwards, to the left for a fighter on the left.
  const float away = role.isLeft() ? -1.0f : 1.0f;

  if (actor) actor->blow(role.middle());
  // Kept for the handler of animation events, which spares those who block.
  if (action && event.block) action->blocking.insert(role.id());
  // Whoever is immune gets a word and a sound, but no number, no scraps and no flinch.
  if (event.immune) {
    sayOnce(role, "Battle_Immune", Color::hex(0xBDB4E6));
    return playOnce("parry");
  }
  const bool last = event.deadly && isLastOfItsSide(role);
  role.flinch(weight, event.crit, event.deadly);
  // A weight of 0.5 gives 12 scraps with a force of 300.
  _context.ground.scraps().burst(role.middle(), 4 + static_cast<int>(16 * weight),
                                 action ? action->scraps : plainScraps(kPaper), away, 170 + 260 * weight);

  if (event.crit) {
    numbers().showCritical(role.head(), amount, weight, away, text("Battle_Critical"));
  } else {
    numbers().showHurt(role.id(), role.head(), amount, weight, away);
  }
  if (event.block) sayOnce(role, "Battle_Blocked", Color::hex(0xA9D8FF));
  // Adds the raw damage, not what the health still allowed, like the number above the fighter.
  if (action && action->entrance && !role.isLeft()) _context.screen.total().addDamageCount(event.raw);

  // Damage that belongs to no running skill sounds like that of a cheap one.
  const int cost = action ? action->cost : 1;
  // The first match wins: a blocked critical hit sounds like a parry, and a critical one sounds
  // the same at any cost.
  playOnce(event.block  ? "parry"
           : event.crit ? "hit_crit"
           : cost >= 3  ? "hit_heavy"
           : cost == 2  ? "hit_middle"
                        : "hit_light");
  // Hits with a kind change neither clock nor camera, so even a deadly one brings no slow motion.
  if (!event.kind.empty()) return;
  // A short stop that makes the hit felt: 0.035 seconds at weight 0.5, 0.06 if critical, 0.12 if
  // deadly.
  _context.clock.hold(event.deadly ? 0.12f : event.crit ? 0.06f : 0.02f + 0.03f * weight);
  // Grows from 1.5 for the lightest hit to 14.5 for one of full weight that is critical and
  // deadly.
  _context.ground.camera().shake(1.5f + 6 * weight + (event.crit ? 3 : 0) + (event.deadly ? 4 : 0));
  if (last) slowDownLastHit(role);
}

/// Slow motion when the last fighter of a wave falls. It is long only if no further wave comes.
void BattleShow::slowDownLastHit(const BattleRoleObject& role) {
  const BattleRoleModel* model = _context.model.role(role.id());
  const BattlePlayerModel* owner = model ? _context.model.player(model->owner) : nullptr;
  // The fallen fighter's owner decides: in wave 1 of 3 the short form is played, in wave 3 of 3
  // the long one. Without a known owner it is the long one, too.
  if (owner && owner->wave < owner->waves) return _context.clock.slowDown({{0.3f, 0.5f}});
  _context.clock.slowDown({{0.1f, 0.5f}, {0.2f, 1}, {0.5f, 1}});
  // One flash, not a flicker: that is bad for some eyes.
  _context.screen.flash(Color::hex(0xFFF6DF), 90, 0.2f);
  // The opposite sign to beginSkill(), because this fighter is the victim: the camera leans to its
  // own side.
  _context.ground.camera().focusOn({(role.isLeft() ? -1.0f : 1.0f) * kLean, 0}, kCloser);
  play("boom");
}

void BattleShow::heal(BattleRoleObject& role, double amount) {
  // Less than one point gets neither number nor sound.
  if (amount < 1) return;
  numbers().showHealing(role.head(), amount);
  role.flash(Color::hex(0x8DE59A));
  playOnce("heal");
}

void BattleShow::announceBuff(BattleRoleObject& role, const std::vector<std::string>& displays) {
  if (displays.empty()) return;
  // The first display stands for the whole list, so one event brings at most one sound and one
  // word.
  const BuffLook look = lookOfBuff(displays.front());
  playOnce(look.sound);
  // Less important buffs get no word. Rank 2 has those that take health bit by bit.
  if (look.rank > 2) return;
  const std::string key = "Buff_" + displays.front();
  const std::string word = text(key);
  // If the text equals its key, there is no wording for this buff, and the bare key must not be
  // shown.
  if (word != key) numbers().showWord(role.middle(), word, Color::hex(look.harmful ? 0xFF9A7E : 0xA9D8FF));
}

/// A text in a random wording: that of the key itself, or of the key with "_2", "_3" and so on behind it. Otherwise
/// the same fighters would shout the same in every fight.
std::string BattleShow::wordingOf(const std::string& key) {
  const auto wording = [&key](int number) { return key + "_" + std::to_string(number); };
  // Counts up to the first gap: with "_2" and "_3" there are three wordings, and a "_5" behind the
  // gap isn't found.
  int wordings = 1;
  while (world().strings().find(wording(wordings + 1))) ++wordings;
  const int lot = wordings > 1 ? world().random().random(wordings) : 1;
  // Lot 1 is the key itself, since no wording has "_1" behind it.
  return text(lot > 1 ? wording(lot) : key);
}

void BattleShow::playEffect(BattleRoleObject& role, const record::PlayVFX& event) {
  // The point's height is a share of the fighter's: 0 is at the feet, 0.5 halfway up.
  const Vec2 at = role.feet() + Vec2{0, role.height() * static_cast<float>(event.point.y)};
  if (event.anim == "CollectEnergy") {
    _context.ground.scraps().burst(at, 10, Color::hex(0xFFC24A), 0, 260);
    sendEnergy(at, event.receiver);
    // Ends here, so texts, sounds and shaking of such an event are not used.
    return playOnce("pep");
  }
  Node* words = nullptr;
  if (!event.anim.empty() && event.anim != kFloatingWords) {
    const Vec2 point{static_cast<float>(event.point.x), static_cast<float>(event.point.y)};
    // Some effects bring a node for their text. If this one has none, the text becomes a shout
    // below.
    words = role.addSolidEffect(event.anim, event.loop, point, event.layer != "back").find("text");
  }
  if (!event.richText.empty()) {
    const std::string shout = wordingOf(event.richText);
    const float size = event.fontSize > 0 ? static_cast<float>(event.fontSize) : 20;
    if (words) {
      TextStyle style{.font = event.fontName == "TITLE_TTF_FONT" ? Font::Title : Font::Text, .size = size};
      // A text inside an effect belongs to that effect, so it appears each time. A free shout has
      // to wait until the same one by this fighter is 3 seconds old.
      words->make<RichText>(shout, style).setAnchor({0.5f, 0.5f}).setPosition(0, 0);
    } else if (mayRepeat(role.id() + event.richText, kSameShout)) {
      // In front of the fighter's face, and at its home, not where it attacks.
      const Vec2 mouth{role.isLeft() ? 30.0f : -30.0f, role.height() * static_cast<float>(event.point.y)};
      numbers().showShout(role.home() + mouth, shout, size);
    }
  }
  playSoundAndShake(event);
}

/// Plays an effect's sound, and shakes the stage if the effect wants that.
void BattleShow::playSoundAndShake(const record::PlayVFX& event) {
  if (!event.sound.empty()) playOnce(event.sound);
  if (event.rock) _context.ground.shakeScreen(event.rock->type, static_cast<float>(event.rock->force));
}

void BattleShow::combo(const BattlePlayerModel& player, const record::Combo& event) {
  // The first card ends the time that wave() has given the balloons.
  _context.bubbles.keepLast(false);
  BattleRoleObject* role = _context.ground.role(event.actor);
  // A recipe is noted for either player. The grade further down concerns the own player alone.
  if (event.recipe > 0 && role) {
    _context.noteRecipe(event.recipe, player.id == _context.ownPlayer, role->isLeft());
    _context.ground.scraps().burst(role->middle(), 24, Color::hex(0xFFC24A), 0, 300);
    play("pep");
  }
  const ComboGrade grade = comboGradeOf(event.grade);
  if (!role || player.id != _context.ownPlayer) return;
  const bool perfect = grade == ComboGrade::Perfect, good = grade == ComboGrade::Good;
  // A card without a grade shakes the stage like one that came late.
  _context.ground.shakeScreen(perfect ? "Perfect" : good ? "Good" : "Bad");
  // A poor grade, or none, shakes the stage but gets no word and no sound.
  if (!perfect && !good) return;
  numbers().showWord(role->head(), text(perfect ? "Battle_Perfect" : "Battle_Good"),
                     Color::hex(perfect ? 0xFFC24A : 0xE6D4FF), perfect ? 28 : 22);
  play(perfect ? "perfect" : "good");
}

}  // namespace qel
