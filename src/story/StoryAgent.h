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

  /// Plays what has not been seen yet, and remembers it. Nothing left to see ends it at once.
  void trigger(const Names& names, OnEnd onEnd = {}, SetEnv setEnv = {});
  /// Plays all of it, seen or not, and remembers nothing.
  void play(const Names& names, OnEnd onEnd = {}, SetEnv setEnv = {});

  void save(const Names& names);
  /// Seen, or not to be had: a script that can't be loaded is not remembered, and not asked for again until new ones
  /// have come.
  bool isSaved(const std::string& name) const;
  bool checkSave(const Names& names) const;
  /// The player, or whoever runs the game, wants none of them.
  bool isOff() const;

  /// Ends everything without a word: no end is called, nothing is remembered.
  void stop();
  /// Ends the scene on the screen as if it had been played.
  void skip();
  /// Ends the present list with it: what would follow is not played.
  void skipAll();
  /// Another script of the present list follows.
  bool hasNext() const { return _list.next < _list.names.size(); }

  /// Of the script that runs now, or of the last one of the present list; null when there is none.
  StoryContext* getCurrentScriptCtx() const;
  /// "" when none runs.
  const std::string& getCurrentScriptName() const { return _name; }

  /// Stories hold up the screen beneath them; tutorials let the player use it.
  virtual bool coversScreen() const = 0;

 protected:
  BaseStoryAgent(Client& client, PrefixType prefix, const char* offSwitch);
  bool busy() const { return _busy; }

 private:
  struct Run;
  struct List {
    Names names;
    OnEnd onEnd;
    SetEnv setEnv;
    bool remembers;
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
  // By the edition of the library that lacked them.
  std::map<std::string, int> _missing;
};

/// Plays stories.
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
