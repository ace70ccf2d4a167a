#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "qel/base/Actor.h"

namespace qel {

class GuideAgent;
class Node;
class StoryAgent;
class StoryContext;

/// Where other code starts stories and tutorials, and reports what the player does:
///
///   get<StoryDirector>().getStoryAgent().trigger({"ch1_3a_V3"}, [=](StoryContext*) { fight(); });
///
/// Screens report signals with their own notifyWaiting() and setClickEnv(). This class passes the signals on to the
/// steps that wait for them.
class StoryDirector : public Actor {
 public:
  explicit StoryDirector(Client& client);
  ~StoryDirector() override;

  StoryAgent& getStoryAgent() const { return *_storyAgent; }
  /// Plays tutorials, also while a story runs.
  GuideAgent& getGuideAgent() const { return *_guideAgent; }

  // For callers that are no screen: see ScreenPart::notifyWaiting() and ScreenPart::setClickEnv().
  void notifyWaiting(std::string_view signal);
  void setClickEnv(std::string_view key, Node& node, std::function<void()> press = {});

  // --- events among the steps of a script
  using Listener = std::function<void(const Value& data)>;
  [[nodiscard]] Connection addEventListener(std::string_view type, Listener listener);
  void dispatch(std::string_view type, const Value& data = {});
  /// An id for a listener whose script gives it none.
  std::string unusedListenerId() { return "#" + std::to_string(++_unnamed); }
  /// Keeps a listener until it is removed by this id.
  void registerRemoveEvents(const std::string& id, Connection listener) { _byId[id] = std::move(listener); }
  void removeEventListenerById(const std::string& id) { _byId.erase(id); }

  // --- what features add
  /// A check that only a feature can answer, such as "hasArenaTips". A check that no feature has set doesn't hold.
  using Check = std::function<bool(StoryContext&, const Value& wanted)>;
  void setCheck(std::string_view name, Check check) { _checks[std::string(name)] = std::move(check); }
  bool check(std::string_view name, StoryContext& context, const Value& wanted) const;
  /// A step that drives a feature's own screen, such as "showCampWarGrid". It calls `done` once. Tutorials pass over a
  /// step that no feature has set.
  using Step = std::function<void(StoryContext&, const Value& args, std::function<void()> done)>;
  void setStep(std::string_view name, Step step) { _steps[std::string(name)] = std::move(step); }
  const Step* step(std::string_view name) const;

 private:
  std::map<std::string, Signal<const Value&>, std::less<>> _events;
  std::map<std::string, Connection> _byId;
  int _unnamed = 0;
  std::map<std::string, Check, std::less<>> _checks;
  std::map<std::string, Step, std::less<>> _steps;
  std::unique_ptr<StoryAgent> _storyAgent;
  std::unique_ptr<GuideAgent> _guideAgent;
};

}  // namespace qel
