#pragma once

namespace qel {

class Client;

/// Somebody else's question may come up: nobody is torn out of a fight, a story or a tutorial.
bool mayInterrupt(Client& client);
/// Nothing moves either, and no popup waits for an answer: the moment for what the theatre itself has to say.
bool isQuiet(Client& client);

}  // namespace qel
