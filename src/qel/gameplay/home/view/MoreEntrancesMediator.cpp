#include "qel/gameplay/home/view/MoreEntrancesMediator.h"

#include <algorithm>

#include "qel/gameplay/home/view/EntranceWidget.h"

namespace qel {

void MoreEntrancesMediator::enterWithData(const MoreEntrances& data) {
  setText("main.title", text(data.title));
  for (const HomeEntrance* entrance : data.entrances)
    bindWidget<EntranceWidget>(child("main.list.items").add(child("card").clone()), {entrance});
  // The card ends below its last row.
  constexpr float kRow = 122, kEdge = 20, kHighest = 380;
  constexpr std::size_t kColumns = 5;
  const auto rows = static_cast<float>((data.entrances.size() + kColumns - 1) / kColumns);
  child("main.list").setSize({child("main.list").size().width, std::min(kHighest, rows * kRow + kEdge)});
}

}  // namespace qel
