/*
 * Builds a server in which a developed player can make the sample requests of every registered
 * feature. The constructor collects these requests and wins the campaigns before it calls
 * `prepare`, which tests may call again once things are used up.
 */
#pragma once

#include <vector>

#include "server/TestServer.h"
#include "support/HonestRequests.h"

namespace qel {

/// A server on which Ann has what the requests of all features need.
class GrownServer : public TestServer {
 protected:
  GrownServer() {
    for (const HonestRequests* feature : HonestRequests::all())
      requests.insert(requests.end(), feature->requests.begin(), feature->requests.end());
    winCampaign(kBob);
    winCampaign();
    prepare();
  }

  /// Gives Ann everything again.
  void prepare() {
    change(kAnn, [this](PlayerData& ann) {
      ann.set("player.level", 80);
      for (const HonestRequests* feature : HonestRequests::all()) {
        if (feature->needs.player) feature->needs.player(ann);
        if (feature->needs.server) feature->needs.server(server->game());
      }
      // Comes after the features' own needs, so these counts win over theirs.
      for (const std::string& id : ann.world().config().getKeysOfTable("Item"))
        ann.set("player.bag." + id + ".count", id.starts_with("IM_") ? 5000 : 50'000'000);
      // Must follow the loop, which could set 50,000,000.
      ann.set("player.bag.IR_Power.count", 300);
    });
  }

  std::vector<HonestRequest> requests;
};

}  // namespace qel
