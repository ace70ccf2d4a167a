#pragma once

#include "config/ConfigReader.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

struct Touch;

/// A guide to the Seat War in pictures. Arrows and dragging turn its pages; after the last one comes the first.
class CampWarDiagramMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void turnToPage(int pageIndex);
  void addCustomContent(int pageIndex);
  void turnBy(int pages);
  void onDragPage(const Touch& touch);
  void playIn(const char* panel, const char* clip);

  const Value& _pages = world().config().constant("GB_PictureGuide");
  const int _camp = get<CampWarSystem>().getCurrentCampWarGame().getShownCamp();
  int _page = 1;
};

}  // namespace qel
