#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

class TabBtnWidget;

/// The main screen of the collection: a book with a tab for each page, and a cat that says something when it is tapped.
class CollectionMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowCollection& data);
  void resumeWithData(const Payload&) override { refresh(); }

  /// Which file the file page shows, from 1; 0 for the list of all files.
  int fileIndex() const { return _file; }
  void showFile(int index);

 private:
  struct Part;
  static const std::vector<Part>& parts();
  CollectionTab firstTab() const;
  void showTab(int tab);
  void refresh();
  void showCounters();
  void onClickCat();

  // The parts of the collection that have a tab, in the order of the tabs.
  std::vector<const Part*> _shownParts;
  TabBtnWidget* _tabs = nullptr;
  // The shown tab, from 1; 0 before the first one is shown.
  int _tab = 0;
  // The shown file, from 1; 0 for the list of all files.
  int _file = 0;
};

}  // namespace qel
