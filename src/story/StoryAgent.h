#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/base/CustomDataSystem.h"

namespace qel {

class SequenceBehavior;
class StoryContext;

/// Plays scripts by name, one list at a time; later ones wait. What a player has seen is kept on the server.
class BaseStoryAgent : public Actor {
 public:
  using Names = std::vector<std::string>;
  /// Runs once, when the list is over, with the context of the last script that ran, or null when none did.
  using OnEnd = std::function<void(StoryContext*)>;
  /// Prepares the context of each script.
  using SetEnv = std::function<void(StoryContext&)>;

  ~BaseStoryAgent() override;

  /// Plays the scripts that the player has not seen yet, and remembers them as seen. `onEnd` is called at once
  /// if there are none, or if isOff().
  void trigger(const Names& names, OnEnd onEnd = {}, SetEnv setEnv = {});
  /// Plays all scripts, seen or not, and remembers nothing.
  void play(const Names& names, OnEnd onEnd = {}, SetEnv setEnv = {});

  void save(const Names& names);
  /// Whether the player has seen the script. Also true for a script that can't be loaded, until new stories have been
  /// downloaded.
  bool isSaved(const std::string& name) const;
  /// Whether isSaved() is true for all these scripts.
  bool checkSave(const Names& names) const;
  /// Whether the player or the operator of the game has switched these scripts off.
  bool isOff() const;

  /// Ends everything: no `onEnd` is called, and nothing is remembered.
  void stop();
  /// Ends the scene on the screen as if it had been played.
  void skip();
  /// Ends the present script and its list; the scripts that would follow are not played.
  void skipAll();
  /// Whether another script of the present list follows.
  bool hasNext() const { return _list.next < _list.names.size(); }

  /// The context of the script that runs now, or ran last in the present list; null when there is none.
  StoryContext* getCurrentScriptCtx() const;
  /// The name of the script that runs now; "" when none does.
  const std::string& getCurrentScriptName() const { return _name; }

  /// Whether the player can't use the screen beneath: true for stories, false for tutorials.
  virtual bool coversScreen() const = 0;

 protected:
  // `prefix` says where the server keeps which scripts were seen. `offSwitch` is the key of the setting behind isOff().
  BaseStoryAgent(Client& client, PrefixType prefix, const char* offSwitch);
  bool busy() const { return _busy; }

 private:
  struct Run;
  struct List {
    Names names;
    OnEnd onEnd;
    SetEnv setEnv;
    bool remembers = false;
    std::size_t next = 0;
  };
  void exec(List list);
  void runPending();
  void runNext();
  bool runScript(const std::string& name);
  void ended(const std::string& name);
  std::shared_ptr<Run> takeRun();

  PrefixType _prefix;
  const char* _offSwitch;
  std::deque<List> _pending;
  List _list;
  bool _busy = false;
  std::shared_ptr<Run> _run;
  std::string _name;
  // Scripts that could not be loaded, with the StoryLibrary::edition() at that time.
  std::map<std::string, int> _missing;
};

class StoryAgent : public BaseStoryAgent {
 public:
  explicit StoryAgent(Client& client);
  bool isRunning() const { return busy(); }
  bool coversScreen() const override { return true; }
};

/// Plays tutorials.
class GuideAgent : public BaseStoryAgent {
 public:
  explicit GuideAgent(Client& client);
  bool isGuiding() const { return busy(); }
  /// Remembers steps that the player has done, unless they are remembered already.
  void saveGuideStep(const Names& names);
  bool coversScreen() const override { return false; }
};

}  // namespace qel
