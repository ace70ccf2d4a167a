#include "story/StoryContext.h"

#include <array>

#include "engine/Stage.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

/// The checks that scripts know. Those that need a feature's knowledge are answered through StoryDirector::setCheck.
constexpr std::array<std::string_view, 13> kChecks{
    "not",          "getVar",       "getCurViewName", "isGoldEnough",        "isDiamondEnough", "isPlayerLevelUp",
    "hasNewSystem", "hasArenaTips", "getGroupId",     "hasStageHeroPresent", "hasNewMapAnim",   "isMythFirstEnter",
    "isSaved"};

}  // namespace

StoryContext::StoryContext(Client& client, BaseStoryAgent& agent) : _client(client), _agent(agent) {
  setVar("translate", Value::map({{"player", client.world().get<Player>().getNickName()}}));
}

StoryDirector& StoryContext::getDirector() const { return _client.get<StoryDirector>(); }

Connection StoryContext::after(double seconds, std::function<void()> callback) const {
  return _client.stage().scheduler().after(static_cast<float>(seconds), std::move(callback));
}

std::string StoryContext::conditionFault(const Value& condition) {
  if (condition.isNull()) return {};
  if (!condition.isMap()) return "a condition must be an object";
  for (const auto& [name, wanted] : condition.members()) {
    if (std::find(kChecks.begin(), kChecks.end(), name) == kChecks.end())
      return "unknown check \"" + std::string(name) + "\"";
    if (name != "not") continue;
    if (std::string fault = conditionFault(wanted); !fault.empty()) return fault;
  }
  return {};
}

bool StoryContext::check(const Value& condition) {
  for (const auto& [name, wanted] : condition.members()) {
    bool holds = false;
    if (name == "not") {
      holds = !check(wanted);
    } else if (name == "getVar") {
      holds = true;
      for (const auto& [variable, value] : wanted.members()) holds &= getVar(variable) == value;
    } else if (name == "getCurViewName") {
      holds = _client.hasScene() && _client.scene().getTopViewName() == wanted.view();
    } else if (name == "isGoldEnough") {
      holds = _client.world().get<Bag>().count("IR_Gold") >= wanted.integer();
    } else if (name == "isDiamondEnough") {
      holds = _client.world().get<Bag>().count("IR_Diamond") >= wanted.integer();
    } else if (name == "isSaved") {
      holds = getAgent().isSaved(wanted.text());
    } else if (name == "isPlayerLevelUp") {
      holds = _userData["isPlayerLevelup"].boolean() == wanted.boolean(true);
    } else {
      holds = getDirector().check(name, *this, wanted);
    }
    if (!holds) return false;
  }
  return true;
}

}  // namespace qel
