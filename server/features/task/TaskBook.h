#pragma once

#include <string>

#include "server/core/Server.h"

namespace qel {

/// Where tasks stand: each is a row of `table` with "Condition" and "Reward", and its state lies at `path` below its
/// id, as {taskStatus, taskValues}. Whoever has tasks of their own (a club, a ladder, an activity) keeps a book of
/// them:
///
///   const TaskBook book{"Task", "player.club.taskCenter."};
///   server.onDeed([=](PlayerData& player, const Deed& deed) { book.count(player, deed); });
///   book.begin(player, "Club_Task_1");                        // now it counts
///   return book.claim(player, request.params["taskId"].text());
struct TaskBook {
  std::string table;
  // Ends with a dot.
  std::string path;

  /// "Unlock" may name the function in which it is done: nobody is asked for what is still closed to him. Nor to look
  /// in on more evenings than are left for it, today's included, or to raise on the last one what has no room to grow.
  bool isOpen(PlayerData& player, std::string_view id, std::int64_t evenings) const;
  /// Puts a task into the book unless it is there, with what the player has done for it already.
  void begin(PlayerData& player, const std::string& id) const;
  /// From the beginning, as on a new day.
  void beginAnew(PlayerData& player, const std::string& id) const;
  void count(PlayerData& player, const Deed& deed) const;
  /// Looks again at all that can be seen from what the player has.
  void measure(PlayerData& player) const { count(player, {}); }
  /// {rewards}, or why not.
  Answer claim(PlayerData& player, const std::string& id) const;
  /// The same for whoever pays by themselves: 0 when it was done and not taken yet, else the ResultCode to refuse with.
  int take(PlayerData& player, const std::string& id) const;
  /// What is left when the book closes: entries of all rewards that were earned and never claimed. Now they are.
  Value takeUnclaimed(PlayerData& player) const;

 private:
  const Value& row(PlayerData& player, std::string_view id) const;
};

}  // namespace qel
