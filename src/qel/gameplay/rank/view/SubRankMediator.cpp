/*
 * Shows the one ranking that the caller describes, using its title for the tab too.
 */
#include "qel/gameplay/rank/view/SubRankMediator.h"

namespace qel {

void SubRankMediator::enterWithData(const ShowSubRank& data) {
  showRankings(text(data.title), {{data.type, data.subId, data.title, data.value}});
}

}  // namespace qel
