#pragma once

namespace qel {

class Client;

/// What the lesson of the Seat War does to the hall itself: it looks closer and back, and tells the rules.
void addCampWarLesson(Client& client);

}  // namespace qel
