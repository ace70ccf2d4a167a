#pragma once

namespace qel {

class Client;

/// Whether a story or a tutorial is running.
bool isInStoryOrGuide(Client& client);
/// Whether the player follows a tutorial. The hint with which one begins leaves all touches free and holds nobody: if
/// something covers what it points at, it ends, and comes again another time.
bool isHeldByGuide(Client& client);
/// Whether the player is in a fight, a match of the Ladder, a play of the Fairground or a tutorial, which he would lose
/// if something led him away.
bool isOccupied(Client& client);
/// Whether the screen is changing, or the player waits for the server, which may change it. What is opened now comes up
/// on the next screen, perhaps above a fight, or goes with a loading screen.
bool isScreenChanging(Client& client);
/// Whether a question from another player, such as an invitation, may be shown now: only after the player has entered
/// the game, and never while he is occupied, watches a story, writes something, waits for the server or goes to another
/// screen.
bool mayInterrupt(Client& client);
/// Whether no story or tutorial runs, nothing moves, and no popup is open: a good moment to tell the player something.
bool isQuiet(Client& client);

}  // namespace qel
