/*
 * Owns the agents for stories and tutorials, and connects the steps of scripts with screens and
 * features. Signals go out through the client's guide targets and come back through dispatch(),
 * which calls the listeners of that type. Checks and steps that features have set are looked up by
 * name.
 */
#include "story/StoryDirector.h"

#include "qel/base/GuideTargets.h"
#include "story/StoryAgent.h"

namespace qel {

StoryDirector::StoryDirector(Client& client)
    : Actor(client),
      _storyAgent(std::make_unique<StoryAgent>(client)),
      _guideAgent(std::make_unique<GuideAgent>(client)) {
  // The signal's name becomes the event's type, without data.
  keep(client.guideTargets().onSignal([this](const std::string& signal) { dispatch(signal); }));
}

StoryDirector::~StoryDirector() = default;

void StoryDirector::notifyWaiting(std::string_view signal) { client().guideTargets().notifyWaiting(signal); }

void StoryDirector::setClickEnv(std::string_view key, Node& node, std::function<void()> press) {
  client().guideTargets().setClickEnv(key, node, std::move(press));
}

Connection StoryDirector::addEventListener(std::string_view type, Listener listener) {
  return _events[std::string(type)].connect(std::move(listener));
}

void StoryDirector::dispatch(std::string_view type, const Value& data) {
  // Looking up with find() adds no entry for types that nobody listens to.
  if (const auto event = _events.find(type); event != _events.end()) event->second(data);
}

bool StoryDirector::check(std::string_view name, StoryContext& context, const Value& wanted) const {
  const auto found = _checks.find(name);
  return found != _checks.end() && found->second(context, wanted);
}

const StoryDirector::Step* StoryDirector::step(std::string_view name) const {
  const auto found = _steps.find(name);
  // The pointer leads into the map: adding other steps leaves it valid, while setting this name
  // again replaces the function behind it.
  return found == _steps.end() ? nullptr : &found->second;
}

}  // namespace qel
