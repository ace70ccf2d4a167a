#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "qel/base/Actor.h"
#include "qel/gameupdate/AssetUpdate.h"

namespace qel {

/// A step on the way to newer data files; the types stand in the order in which they happen.
struct UpdateRecord {
  enum class Type {
    // The version service is asked.
    VmsStart,
    // The version service doesn't answer as it should: the login screen tells the player.
    VmsRequestError,
    // The game is closed for now.
    Maintain,
    NoUpdate,
    // `total` bytes are to be fetched, if the player likes.
    EnsureUpdate,
    // Like EnsureUpdate, but nobody may play without the update.
    ForceUpdate,
    // `received` of `total` bytes have come.
    Downloading,
    DownloadError,
    // What was fetched can't be put into place.
    UpdateError,
    UpdateFinish,
  };
  Type type = Type::VmsStart;
  std::int64_t received = 0, total = 0;
};
inline constexpr Event<UpdateRecord> EVT_GAME_UPDATE_REFRESH{"EVT_GAME_UPDATE_REFRESH"};

/// Brings the data files up to date before anybody logs in. A new set is built beside the old one, from files that are
/// checked one by one, and counts only when it is whole; the game then begins anew with it.
class GameUpdater : public Actor {
 public:
  using Actor::Actor;

  /// `completed` runs when the game may go on with the files it has. It doesn't run when the game begins anew.
  void run(std::function<void()> completed);
  /// Fetches the missing files, once the player has agreed or tries again after an error.
  void fetch();
  /// Goes on without the update, unless it is forced.
  void skip();
  /// A whole set of this version lies on the device, from an earlier update or with the program.
  bool hasVersion(int version) const;
  /// Begins the game anew with the set of this version.
  void switchTo(int version);
  /// This program has failed to play with the set of this version.
  bool isUnfit(int version) const;
  /// Forgets which set this program has failed with, so that it is offered once more.
  void forgetUnfit();
  /// Nobody may play before the update.
  bool isForced() const { return _update.force; }

 private:
  void report(UpdateRecord record);
  void goOnWithoutUpdate();
  void offerUpdate();
  void fetchNext();
  void fetchFile(const AssetUpdate::File& file);
  /// Tries again after a failed download, or reports the error.
  void onFileFailed(const AssetUpdate::File& file, const std::string& error);
  std::int64_t received() const;
  bool markWhole();
  void removeOldSets();
  /// The path of a file of the new set in the writable folder.
  std::string nameOf(const AssetUpdate::File& file) const;

  std::function<void()> _completed;
  AssetUpdate _update;
  std::vector<AssetUpdate::File> _missing;
  // Bytes of the files that were fetched, and of all that have to be.
  std::int64_t _fetched = 0, _total = 0;
  // For each file that is being fetched, the most bytes that have ever come.
  std::map<std::string, std::int64_t> _underWay;
  // How many files are fetched at the same time. Most are so small that a single one would mostly wait for its answer.
  std::size_t _atOnce = 6;
  // How many tries in a row have brought nothing. The next one waits for as many seconds.
  int _failedTries = 0;
  Connection _nextTry;
};

/// The folder for files from the server at this address, below the player's own folder. What one theatre sends reaches
/// neither another one nor the player's own.
std::string downloadsOf(const std::string& server);
/// The folder of the data files to play with: the set that was fetched or gone back to last, or else the newest. Empty
/// for the files that came with the program, which are of the version `shipped`. This version is noted, so that a new
/// program with newer files plays its own.
std::string assetsToPlay(const std::string& folder, int shipped);
/// The newest whole set of data files that updates left in this folder; empty without any that is newer than `shipped`.
std::string newestAssets(const std::string& folder, int shipped);
/// Throws with the name of a file in the set that is missing or no longer as it was fetched.
void requireIntact(const std::string& set);
/// How many starts with this set in a row have no known good end, because the program may have crashed or hung.
int unfinishedStarts(const std::string& set);
void noteUnfinishedStarts(const std::string& set, int starts);
/// Gives up a set with which the program can't start or go on: from the next start on it plays the files that it came
/// with. The next update repairs a damaged set; an intact one isn't offered again, but a newer one is. False
/// when nothing can be written, so that the next start would be like this one.
bool giveUpAssets(const std::string& folder, const std::string& set);
/// The version of a set of data files; 0 in development, and for a set that this program can't play.
int assetVersionOf(const std::string& dataFolder);

}  // namespace qel
