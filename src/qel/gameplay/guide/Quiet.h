#pragma once

namespace qel {

class Client;

/// Whether a story or a tutorial is running.
bool isInStoryOrGuide(Client& client);
/// Whether another player's question may come up: never during a fight, a story or a tutorial.
bool mayInterrupt(Client& client);
/// No story or tutorial is running, nothing moves, and no popup is open: a good moment to tell the player something.
bool isQuiet(Client& client);

}  // namespace qel
