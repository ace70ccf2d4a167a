#include "qel/gameplay/home/view/MoreEntrancesMediator.h"

#include <algorithm>

#include "qel/gameplay/home/view/EntranceWidget.h"

namespace qel {

void MoreEntrancesMediator::enterWithData(const MoreEntrances& data) {
  setText("main.title", text(data.title));
  for (const HomeEntrance* entrance : data.entrances)
    bindWidget<EntranceWidget>(child("main.list.items").add(child("card").clone()), {entrance});
  // The list is only as large as its rows and columns need. All sizes are in pixels.
  constexpr float kRow = 138, kColumn = 162, kEdge = 4, kHighest = 380;
  constexpr std::size_t kColumns = 5;
  const std::size_t count = data.entrances.size();
  const auto rows = static_cast<float>((count + kColumns - 1) / kColumns);
  const auto columns = static_cast<float>(std::min(count, kColumns));
  child("main.list").setSize({columns * kColumn + kEdge, std::min(kHighest, rows * kRow + kEdge)});
}

}  // namespace qel
