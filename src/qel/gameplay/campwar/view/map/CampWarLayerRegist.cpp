/*
 * Lists the layers of the hall's picture, each as a name with the function that makes it. The
 * order of the list is the order of drawing. The line layer and the text layer are of the same
 * class and differ here only in name and height.
 */
#include "qel/gameplay/campwar/view/map/CampWarLayerRegist.h"

#include "qel/gameplay/campwar/view/map/CampWarArmyLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarBuildingLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarClickLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarGridEffectLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarGridLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarItemLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarSheetLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarUILayer.h"

namespace qel {
namespace {

// Each instance is a plain function that fits CampWarLayerKind::creator, so a layer class needs a
// constructor that takes the context and the view.
template <class Layer>
std::unique_ptr<CampWarLayerBase> make(const CampWarMapContext& context, Node& view) {
  return std::make_unique<Layer>(context, view);
}

}  // namespace

const std::vector<CampWarLayerKind>& CampWarLayerRegist() {
  // Built at the first call and kept, so the returned reference stays valid. The names view string
  // literals, which last as long.
  static const std::vector<CampWarLayerKind> kinds{
      {"CampWar_GridLayer", make<CampWarGridLayer>},
      // The edge of the chosen seat lies below the armies, so that it crosses no head.
      {"CampWar_ClickLayer", make<CampWarClickLayer>},
      {"CampWar_BuildingLayer", make<CampWarBuildingLayer>},
      {"CampWar_LineLayer", make<CampWarSheetLayer>},
      {"CampWar_ItemLayer", make<CampWarItemLayer>},
      {"CampWar_ArmyLayer", make<CampWarArmyLayer>},
      {"CampWar_TextLayer", make<CampWarSheetLayer>},
      {"CampWar_GridEffectLayer", make<CampWarGridEffectLayer>},
      {"CampWar_UILayer", make<CampWarUILayer>},
  };
  return kinds;
}

}  // namespace qel
