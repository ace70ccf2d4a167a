#pragma once

#include "qel/base/Client.h"
#include "support/TestClient.h"

namespace qel {

/// Runs a part of the game as the program does: after an exception the player is led home, or to the login, and plays
/// on. Returns whether there was none. The third exception in a row would end the game, and so it ends the fuzzer.
template <class Part>
bool runOrRecover(TestClient& client, const Part& part) {
  try {
    part();
    return true;
  } catch (const std::exception& error) {
    client.client().recover(error);
    return false;
  }
}

}  // namespace qel
