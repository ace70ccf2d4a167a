#pragma once

namespace qel {

class Client;

/// A story or a tutorial has the player's attention.
bool isListening(Client& client);
/// Somebody else's question may come up: nobody is torn out of a fight either.
bool mayInterrupt(Client& client);
/// Nobody is listening, nothing moves, and no popup waits for an answer: the moment for what the theatre has to say.
bool isQuiet(Client& client);

}  // namespace qel
