#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/WebService.h"
#include "qel/gameupdate/AssetUpdate.h"

namespace qel {

/// Knows where the login begins, whether accounts have passwords, and whether there is something new to fetch.
class VersionService : public WebService {
 public:
  using WebService::WebService;

  /// Asks the version service. `done` runs after any answer, also when there is a problem().
  void vmsRequest(std::function<void()> done);
  /// Stops waiting for an answer; the callback for it never runs.
  void cancel() { stopAsking(); }

  /// What is wrong, in words for the player: no answer, one that makes no sense, or a closed game. Empty when all is
  /// well, or nothing was asked yet.
  const std::string& problem() const { return _problem; }
  /// The address of the login service; empty while it is not known.
  const std::string& loginRoot() const { return _loginRoot; }
  bool asksPassword() const { return _asksPassword; }
  /// The accounts that have played on this device, the last one first. Only the device's own server sends them.
  const std::vector<std::string>& players() const { return _players; }
  const AssetUpdate& update() const { return _update; }
  /// Where new stories are listed (StoryDownloader); empty for none.
  const std::string& storyIndex() const { return _storyIndex; }

 private:
  void readAnswer(const Value& data);

  std::string _problem, _loginRoot, _storyIndex;
  bool _asksPassword = true;
  std::vector<std::string> _players;
  AssetUpdate _update;
};

}  // namespace qel
