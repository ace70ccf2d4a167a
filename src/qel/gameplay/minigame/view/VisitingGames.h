#pragma once

#include <string>
#include <utility>

#include "qel/gameplay/minigame/api.h"

namespace qel {

class Client;
class MiniGameActivity;

inline constexpr View<OpenMiniGame> kProposalGameView{"ProposalGameView"};
inline constexpr View<OpenMiniGame> kBreakoutGameView{"BreakoutGameView"};
inline constexpr View<OpenMiniGame> kCircusGameView{"CircusGameView"};
inline constexpr View<OpenMiniGame> kSarvikGameView{"SarvikGameView"};
inline constexpr View<OpenMiniGame> kPlumberGameView{"PlumberGameView"};
/// The start views of two games. They open when the player hasn't asked for a play yet.
inline constexpr View<OpenMiniGame> kSarvikMainView{"sarvikActivityMainUiView"};
inline constexpr View<OpenMiniGame> kPlumberMainView{"PlumberMainView"};
inline constexpr Popup<> kRfCardView{"RfCardView"};

/// The rules of these two games, in pictures.
inline constexpr Popup<> kPlumberRuleView{"PlumberRuleView"};
inline constexpr Popup<> kSarvikRuleView{"sarvikRuleView"};

/// The activity as which a game is there for some days; null when it is over.
const MiniGameActivity* findVisit(World& world, std::string_view activityId);

/// The first and the last day of a visit, as screens write them.
std::pair<std::string, std::string> visitDays(const MiniGameActivity& visit);

/// Registers the screens of all games that are there for some days as an activity, and of the daily game Pairs, and how
/// each is opened.
void addVisitingGames(Client& client);

}  // namespace qel
