/*
 * Tells the version service which data files and edition this client has, and turns the answer
 * into what the login and the update need.
 */
#include "qel/gameupdate/VersionService.h"

#include "common/Edition.h"
#include "qel/base/StatisticSystem.h"

namespace qel {

void VersionService::vmsRequest(std::function<void()> done) {
  const int version = client().assetVersion();
  // Version 0 goes out as "dev", version 12 as "12".
  const std::string name = version == 0 ? "dev" : std::to_string(version);
  get<StatisticSystem>().send("login_get_global_url", "loginflow");
  ask({.url = client().versionService() + "/version?version=" + name + "&edition=" + std::to_string(kEdition)},
      [this, done = std::move(done)](const WebAnswer& answer) {
        // An address from an earlier answer must not survive: readAnswer() sets one just when it
        // is valid, and takes an empty one for a bad answer.
        _loginRoot.clear();
        if (answer.ok())
          readAnswer(answer.content["data"]);
        else
          _problem = problemOf(answer, client().versionService());
        done();
      });
}

void VersionService::readAnswer(const Value& data) {
  const std::string notice = data["maintain"].text(), root = data["webApiRoot"].text();
  _update = readAssetUpdate(data["update"], client().assetVersion());
  _storyIndex = data["storyIndex"].text();
  _asksPassword = !data.contains("password") || data.has("password");
  _players.clear();
  // Another server could list names to find out which one the player has.
  if (client().isAtHome())
    for (const Value& name : data["players"].items()) _players.push_back(name.text());
  if (isWebAddress(root)) _loginRoot = root;
  // The notice of a closed game comes first, even when the address is missing too.
  _problem = !notice.empty() ? notice : _loginRoot.empty() ? text("Web_BadAnswer") : "";
}

}  // namespace qel
