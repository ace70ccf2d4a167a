#pragma once

#include <map>
#include <memory>
#include <string>

#include "qel/gameplay/campwar/view/map/CampWarArmyView.h"
#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// Armies on their way.
class CampWarArmyLayer : public CampWarLayerBase {
 public:
  CampWarArmyLayer(const CampWarMapContext& context, Node& view);
  /// The layers for the dots of the ways and for the times. They must be set before an army can be shown.
  void setSheets(Node& lines, Node& texts) { _lines = &lines, _texts = &texts; }
  void refresh() override;
  void refreshMarches() override;

 private:
  void tick();
  Node *_lines = nullptr, *_texts = nullptr;
  std::map<std::string, std::unique_ptr<CampWarArmyView>> _armies;
};

}  // namespace qel
