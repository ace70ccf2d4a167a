#pragma once

namespace qel {

class Server;

/// Points that take two teams, one after the other: the second goes in as soon as the first has won.
void hardStages(Server& server);

}  // namespace qel
