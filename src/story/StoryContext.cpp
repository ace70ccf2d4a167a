/*
 * Answers the conditions on which scripts branch, and sets up what each run of a script starts
 * with. A table maps each check's name to a function; null marks a known name whose answer must
 * come from StoryDirector. conditionFault() looks at names and shape alone and needs no run, while
 * check() evaluates the condition against one context, its agent and the world. A new check needs
 * an entry in the table, even if a feature answers it, or conditionFault() reports its name as
 * unknown.
 */
#include "story/StoryContext.h"

#include <map>

#include "engine/Stage.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

using Check = bool (*)(StoryContext& context, const Value& wanted);

/// The checks that scripts can use. Only a feature can answer those without a function here; it adds its own with
/// StoryDirector::setCheck().
const std::map<std::string_view, Check> kChecks{
    {"not", [](StoryContext& context, const Value& wanted) { return !context.check(wanted); }},
    {"getVar",
     [](StoryContext& context, const Value& wanted) {
       // All the variables listed must match, so {"curOptionId": "1", "isMemory": true} fails as
       // soon as one differs.
       for (const auto& [variable, value] : wanted.members())
         if (!(context.getVar(variable) == value)) return false;
       return true;
     }},
    {"getCurViewName",
     [](StoryContext& context, const Value& wanted) {
       // Between two scenes there is no view to ask, so the check doesn't hold then.
       return context.client().hasScene() && context.client().scene().getTopViewName() == wanted.view();
     }},
    {"isGoldEnough",
     [](StoryContext& context, const Value& wanted) {
       return context.client().world().get<Bag>().count("IR_Gold") >= wanted.integer();
     }},
    {"isDiamondEnough",
     [](StoryContext& context, const Value& wanted) {
       return context.client().world().get<Bag>().count("IR_Diamond") >= wanted.integer();
     }},
    {"isHeld",
     [](StoryContext& context, const Value& wanted) {
       // The amounts are minimums: {"IR_Gold": 50} holds with 50 or more in the bag.
       for (const auto& [id, amount] : wanted.members())
         if (context.client().world().get<Bag>().count(id) < amount.integer()) return false;
       return true;
     }},
    {"isSaved", [](StoryContext& context, const Value& wanted) { return context.getAgent().isSaved(wanted.text()); }},
    {"isPlayerLevelUp",
     [](StoryContext& context, const Value& wanted) {
       return context.getUserData()["isPlayerLevelup"].boolean() == wanted.boolean(true);
     }},
    {"isTeamSaved",
     [](StoryContext& context, const Value& wanted) {
       return context.getUserData()["isTeamSaved"].boolean() == wanted.boolean(true);
     }},
    {"hasNewSystem", nullptr},
    {"hasArenaTips", nullptr},
    {"getGroupId", nullptr},
    {"mayRaiseBox", nullptr},
    {"hasStageHeroPresent", nullptr},
    {"hasNewMapAnim", nullptr},
    {"isMythFirstEnter", nullptr}};

}  // namespace

StoryContext::StoryContext(Client& client, BaseStoryAgent& agent) : _client(client), _agent(agent) {
  // Set here so that the first text of a script can already use the player's name.
  setVar("translate", Value::map({{"player", client.world().get<Player>().getNickName()}}));
}

StoryDirector& StoryContext::getDirector() const { return _client.get<StoryDirector>(); }

Connection StoryContext::after(double seconds, std::function<void()> callback) const {
  return _client.stage().scheduler().after(static_cast<float>(seconds), std::move(callback));
}

// Returns the first fault found. No condition at all is fine.
std::string StoryContext::conditionFault(const Value& condition) {
  if (condition.isNull()) return {};
  if (!condition.isMap()) return "a condition must be an object";
  for (const auto& [name, wanted] : condition.members()) {
    if (!kChecks.contains(name)) return "unknown check \"" + std::string(name) + "\"";
    if (name != "not") continue;
    // The value of "not" is itself a condition, so it is searched in the same way.
    if (std::string fault = conditionFault(wanted); !fault.empty()) return fault;
  }
  return {};
}

bool StoryContext::check(const Value& condition) {
  for (const auto& [name, wanted] : condition.members()) {
    const auto known = kChecks.find(name);
    // False for a null entry as well as for an unknown name; both go to the director, where a
    // check that nobody has set doesn't hold.
    const bool own = known != kChecks.end() && known->second;
    if (!(own ? known->second(*this, wanted) : getDirector().check(name, *this, wanted))) return false;
  }
  return true;
}

}  // namespace qel
