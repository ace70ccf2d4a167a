#pragma once

namespace qel {

class Client;

/// Adds the steps and checks of the Seat War's lesson: they move the camera over the hall and open the rules.
void addCampWarLesson(Client& client);

}  // namespace qel
