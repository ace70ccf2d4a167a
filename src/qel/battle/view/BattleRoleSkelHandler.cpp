/*
 * Turns the events of a fighter's animation into effects on its targets, the ground, the screen
 * and the sound. handle() finds the event's name in a table and passes the parameters on. Whom an
 * event reaches follows from the newest skill of the acting fighter and from the flags in "trgt".
 * A grab outlasts its event: it is kept in _grabs, and advance() has to run regularly so that the
 * held fighter follows its holder and is let go when the animation changes.
 */
#include "qel/battle/view/BattleRoleSkelHandler.h"

#include "common/Log.h"
#include "qel/gameplay/common/GameStyle.h"

namespace qel {

namespace {

// Seconds of a frame. Events give "dur" and "frame" in frames.
constexpr float kClipFrame = 1 / 30.0f;
// Frames a second in the times of "flashScr".
constexpr float kFlashFrames = 20;

// Takes both spellings of a vector, the list [3, 4] and the object with x = 3 and y = 4.
Vec2 pair(const Value& value) {
  if (value.isList()) return {static_cast<float>(value.at(0).number()), static_cast<float>(value.at(1).number())};
  return {static_cast<float>(value["x"].number()), static_cast<float>(value["y"].number())};
}

float seconds(const Value& milliseconds) { return static_cast<float>(milliseconds.number() / 1000); }

// Without flags an event is for every target. One flag must be among those of the target; of a
// list, one match is enough, so ["a", "b"] fits a target that has just "b". An empty list fits
// nobody.
bool hasAnyFlag(const std::vector<std::string>& has, const Value& flags) {
  if (flags.isNull()) return true;
  const auto holds = [&](std::string_view flag) { return std::ranges::find(has, flag) != has.end(); };
  if (!flags.isList()) return holds(flags.view());
  return std::ranges::any_of(flags.items(), [&](const Value& flag) { return holds(flag.view()); });
}

}  // namespace

/// One line for each event. Its name may begin with a small or a large letter.
struct BattleRoleSkelHandler::Handlers {
  using Handler = void (*)(BattleRoleSkelHandler&, const Value& params, BattleRoleObject& unit);
  // Events that change a pose or a place go to freeTargets(), which leaves out fighters that are
  // busy or block. Shadows, clips and films go to targets() and so reach those as well.
  std::map<std::string_view, Handler> all{
      {"hit", [](auto& self, const Value& p, BattleRoleObject& unit) { self.hit(p, unit); }},
      {"grab",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         const auto open = self.freeTargets(unit, p["trgt"]);
         if (open.empty()) return;
         open.front()->switchState(p["act"].view());
         // Takes just the first free target. Nothing is carried yet: advance() does that, and it
         // compares the holder's animation with the one noted here.
         self._grabs.push_back(
             {unit.id(), open.front()->id(), p["bone"].text(), unit.figure().animation(), pair(p["offset"])});
       }},
      {"ungrab", [](auto& self, const Value&, BattleRoleObject& unit) { self.ungrab(unit.id()); }},
      {"move", [](auto&, const Value& p,
                  BattleRoleObject& unit) { unit.shiftPosition(pair(p["v"]), pair(p["a"]), seconds(p["t"])); }},
      {"targetMove",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         for (BattleRoleObject* target : self.freeTargets(unit, p["trgt"]))
           target->shiftPosition(pair(p["v"]), pair(p["a"]), seconds(p["t"]));
       }},
      {"shake",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         for (BattleRoleObject* target : self.freeTargets(unit, p["trgt"]))
           target->shake(static_cast<float>(p["dur"].number()) * kClipFrame);
       }},
      {"sound",
       [](auto& self, const Value& p, BattleRoleObject&) { self._play(p["file"].view(), p["rate"].number(1)); }},
      {"offset",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         for (BattleRoleObject* target : self.freeTargets(unit, p["trgt"])) target->offsetPosition(pair(p["val"]));
       }},
      {"freeze",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         for (BattleRoleObject* target : self.freeTargets(unit, p["trgt"]))
           target->freezeFrame(p["act"].view(), static_cast<float>(p["frame"].number()) * kClipFrame);
       }},
      {"shadow",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         for (BattleRoleObject* target : self.targets(unit, p["trgt"]))
           target->shadowVisible(p["isShow"].boolean(p["isShow"].number() != 0));
       }},
      {"addAnim",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         self._ground.addEffectAnim(p["anim"].view(), pair(p["pos"]), p["zOrder"].asInt(), p["loop"].asInt(1),
                                    !unit.isLeft());
       }},
      {"rockScr",
       [](auto& self, const Value& p, BattleRoleObject&) {
         self._ground.shakeScreen(p["type"].text(), static_cast<float>(p["force"].number(1)));
       }},
      {"spdLine",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         // A fighter without a running skill has no action, so the lines then get a fixed colour.
         const BattleRoleSkillAction* action = self.actionOf(unit);
         self._ground.speedLines().start(action ? action->scraps.color : Color::hex(0xFFE0B0), unit.isLeft() ? 1 : -1,
                                         static_cast<float>(p["dur"].number()) * kClipFrame);
       }},
      {"flashScr",
       [](auto& self, const Value& p, BattleRoleObject&) {
         // These times stay in frames and are passed on with their own rate of 20 a second: a
         // duration of 10 lasts half a second. The other events count 30 frames a second.
         std::vector<ColorMask::Flash> flashes;
         for (const Value& flash : p["arr"].items())
           flashes.push_back(
               {GameStyle::stringToColor(flash["color"].view()), static_cast<float>(flash["alpha"].number(1)),
                static_cast<float>(flash["fadein"].number()), static_cast<float>(flash["duration"].number(1)),
                static_cast<float>(flash["fadeout"].number()), flash["colorInvert"].number() != 0});
         self._ground.mask().flashScreen(flashes, kFlashFrames);
       }},
      {"animForTrgt",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         for (BattleRoleObject* target : self.targets(unit, p["trgt"]))
           target->addSolidEffect(p["anim"].view(), p["loop"].asInt(1), pair(p["pos"]), p["layer"].view() != "back");
       }},
      {"trgtFilm",
       [](auto& self, const Value& p, BattleRoleObject& unit) {
         for (BattleRoleObject* target : self.targets(unit, p["trgt"])) target->setFilmed(true);
       }},
      {"trgtUnFilm", [](auto& self, const Value& p, BattleRoleObject& unit) {
         for (BattleRoleObject* target : self.targets(unit, p["trgt"])) target->setFilmed(false);
       }}};
};

bool BattleRoleSkelHandler::handle(const AnimationEvent& event, BattleRoleObject& unit) {
  // Built at the first event and shared from then on. The table holds no state; each handler gets
  // the object that it works for as an argument.
  static const Handlers handlers;
  std::string name = event.name;
  // "Hit" becomes "hit", and the rest of the name must match exactly. The cast is needed because
  // tolower() is undefined for negative characters.
  if (!name.empty()) name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
  const auto found = handlers.all.find(name);
  if (found == handlers.all.end()) {
    Log("battle").warn("Nobody knows the event {} of a movement", event.name);
    return false;
  }
  found->second(*this, event.params, unit);
  return true;
}

BattleRoleSkillAction* BattleRoleSkelHandler::actionOf(const BattleRoleObject& unit) {
  // The unit plays the newest of its skills.
  for (auto action = _actions.rbegin(); action != _actions.rend(); ++action)
    if (action->second.actor == unit.id()) return &action->second;
  return nullptr;
}

// Empty if the fighter has no skill running. Targets for which the ground finds no fighter are
// left out, so callers needn't test for null.
std::vector<BattleRoleObject*> BattleRoleSkelHandler::targets(const BattleRoleObject& unit, const Value& flags) {
  std::vector<BattleRoleObject*> found;
  if (const BattleRoleSkillAction* action = actionOf(unit))
    for (const auto& [role, has] : action->targets())
      if (BattleRoleObject* target = hasAnyFlag(has, flags) ? _ground.role(role) : nullptr) found.push_back(target);
  return found;
}

std::vector<BattleRoleObject*> BattleRoleSkelHandler::freeTargets(const BattleRoleObject& unit, const Value& flags) {
  std::vector<BattleRoleObject*> found = targets(unit, flags);
  const BattleRoleSkillAction* action = actionOf(unit);
  // `action` may be null, but then `found` is empty and the condition is not evaluated. The same
  // holds for the loop in hit().
  std::erase_if(found,
                [&](BattleRoleObject* target) { return target->isBusy() || action->blocking.contains(target->id()); });
  return found;
}

void BattleRoleSkelHandler::hit(const Value& params, BattleRoleObject& unit) {
  BattleRoleSkillAction* action = actionOf(unit);
  const bool final = params["final"].number() == 1;
  for (BattleRoleObject* target : targets(unit, params["trgt"])) {
    if (target->isBusy()) continue;
    // A blocking target keeps its pose and isn't thrown. If it has died, it falls at the final hit
    // and not before.
    const bool blocks = action->blocking.contains(target->id());
    if (!blocks) {
      target->switchState(params["act"].view());
      if (params.has("v")) target->thrown(pair(params["v"]));
    } else if (final && !target->isLive()) {
      target->switchState("down");
    }
    if (!final) continue;
    const auto flags = action->targets().find(target->id());
    if (flags == action->targets().end()) continue;
    // Goes through a copy, because delFlagForRole() changes the flags of the action. After a final
    // hit for "a", a target with "a" and "b" keeps "b", so later events for "a" pass it by.
    // Without "trgt" all its flags go.
    for (const std::string& flag : std::vector<std::string>(flags->second))
      if (hasAnyFlag({flag}, params["trgt"])) action->delFlagForRole(target->id(), flag);
  }
}

// Frees everyone whom this fighter holds. They must be freed before the entries are erased,
// because nothing else here knows who is held.
void BattleRoleSkelHandler::ungrab(std::string_view holder) {
  for (const Grab& grab : _grabs)
    if (BattleRoleObject* held = grab.holder == holder ? _ground.role(grab.held) : nullptr) held->carryTo({});
  std::erase_if(_grabs, [&](const Grab& grab) { return grab.holder == holder; });
}

void BattleRoleSkelHandler::advance() {
  // Goes by index and counts on just when a grab is kept, because ungrab() erases entries and
  // moves the later ones up.
  for (std::size_t i = 0; i < _grabs.size();) {
    const Grab& grab = _grabs[i];
    BattleRoleObject* holder = _ground.role(grab.holder);
    BattleRoleObject* held = _ground.role(grab.held);
    // A grab ends with the animation that has begun it.
    if (holder && held && holder->isLive() && holder->figure().animation() == grab.movement) {
      held->carryTo(holder->joint(grab.bone) + grab.offset);
      ++i;
    } else {
      // The name is copied, because `grab` lies in the list from which ungrab() erases while it
      // still compares with that name.
      ungrab(std::string(grab.holder));
    }
  }
}

}  // namespace qel
