#include "qel/gameplay/home/view/MoreEntrancesMediator.h"

#include "qel/gameplay/home/view/EntranceWidget.h"

namespace qel {

void MoreEntrancesMediator::enterWithData(const MoreEntrances& data) {
  setText("main.title", text(data.title));
  for (const HomeEntrance* entrance : data.entrances)
    bindWidget<EntranceWidget>(child("main.list.items").add(child("card").clone()), {entrance});
}

}  // namespace qel
