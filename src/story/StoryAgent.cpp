#include "story/StoryAgent.h"

#include <algorithm>

#include "engine/Stage.h"
#include "legs/GameConfigs.h"
#include "qel/base/Events.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryContext.h"
#include "story/StoryLibrary.h"
#include "story/StorySteps.h"

namespace qel {

/// A running script. It lives until the end of the frame in which it ended, because its steps report from inside their
/// own functions.
struct BaseStoryAgent::Run {
  StoryContext context;
  std::unique_ptr<SequenceBehavior> root = {};
};

BaseStoryAgent::BaseStoryAgent(Client& client, PrefixType prefix, const char* offSwitch)
    : Actor(client), _prefix(prefix), _offSwitch(offSwitch) {
  mapEvent(EVT_SCENE_FAILED, [this](const None&) {
    // A story that has thrown an exception would throw it each time, so the story counts as seen. A tutorial is shown
    // again, because more likely the screen beneath has thrown.
    if (coversScreen() && _list.remembers && !_name.empty()) save({_name});
    stop();
  });
}

BaseStoryAgent::~BaseStoryAgent() = default;

void BaseStoryAgent::trigger(const Names& names, OnEnd onEnd, SetEnv setEnv) {
  if (isOff() || checkSave(names)) {
    if (onEnd) onEnd(nullptr);
    return;
  }
  exec({names, std::move(onEnd), std::move(setEnv), true});
}

bool BaseStoryAgent::isOff() const {
  return world().get<GameConfigs>().has(_offSwitch) || client().storage().boolean(_offSwitch);
}

void BaseStoryAgent::play(const Names& names, OnEnd onEnd, SetEnv setEnv) {
  exec({names, std::move(onEnd), std::move(setEnv), false});
}

// --- what was seen

void BaseStoryAgent::save(const Names& names) {
  for (const std::string& name : names) get<CustomDataSystem>().setValue(_prefix, name, true);
}

bool BaseStoryAgent::isSaved(const std::string& name) const {
  const auto missing = _missing.find(name);
  return (missing != _missing.end() && missing->second == get<StoryLibrary>().edition()) ||
         get<CustomDataSystem>().getValue(_prefix, name, false).boolean();
}

bool BaseStoryAgent::checkSave(const Names& names) const {
  return std::ranges::all_of(names, [this](const std::string& name) { return isSaved(name); });
}

// --- one list after another

void BaseStoryAgent::exec(List list) {
  _pending.push_back(std::move(list));
  runPending();
}

void BaseStoryAgent::runPending() {
  if (_busy || _pending.empty()) return;
  _busy = true;
  _list = std::move(_pending.front());
  _pending.pop_front();
  runNext();
}

void BaseStoryAgent::runNext() {
  while (_list.next < _list.names.size()) {
    const std::string name = _list.names[_list.next++];
    if (_list.remembers && isSaved(name)) continue;
    // When the script ends, ended() calls this function again.
    if (runScript(name)) return;
  }
  const std::shared_ptr<Run> last = takeRun();
  const OnEnd onEnd = std::exchange(_list, {}).onEnd;
  _busy = false;
  if (onEnd) onEnd(last ? &last->context : nullptr);
  runPending();
}

bool BaseStoryAgent::runScript(const std::string& name) {
  const auto script = get<StoryLibrary>().find(name);
  if (!script) {
    // A missing script isn't remembered as seen: its file may come later, and the player has missed nothing then.
    _missing[name] = get<StoryLibrary>().edition();
    return false;
  }
  takeRun();
  _name = name;
  _run = std::shared_ptr<Run>(new Run{StoryContext(client(), *this), makeStory(script)});
  if (_list.setEnv) _list.setEnv(_run->context);
  _run->root->run(_run->context, [this, name](BaseBehaviorNode&, BehaviorResult) { ended(name); });
  return true;
}

void BaseStoryAgent::ended(const std::string& name) {
  _name.clear();
  if (_list.remembers && !isSaved(name)) save({name});
  runNext();
}

std::shared_ptr<BaseStoryAgent::Run> BaseStoryAgent::takeRun() {
  if (_run) client().stage().atFrameEnd([run = _run] {});
  return std::exchange(_run, nullptr);
}

void BaseStoryAgent::stop() {
  if (const std::shared_ptr<Run> run = takeRun()) run->root->abort();
  _name.clear();
  _list = {};
  _pending.clear();
  _busy = false;
}

void BaseStoryAgent::skip() {
  if (!_run) return;
  if (BaseBehaviorNode* scene = _run->root->current()) scene->abort(BehaviorResult::Success);
}

void BaseStoryAgent::skipAll() {
  _list.next = _list.names.size();
  if (_run) _run->root->abort(BehaviorResult::Success);
}

StoryContext* BaseStoryAgent::getCurrentScriptCtx() const { return _run ? &_run->context : nullptr; }

// --- stories and tutorials

StoryAgent::StoryAgent(Client& client) : BaseStoryAgent(client, PrefixType::kStory, "closeStory") {}

GuideAgent::GuideAgent(Client& client) : BaseStoryAgent(client, PrefixType::kGuide, "closeGuide") {}

void GuideAgent::saveGuideStep(const Names& names) {
  for (const std::string& name : names)
    if (!isSaved(name)) save({name});
}

}  // namespace qel
