#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

class TabBtnWidget;

/// The Scrapbook: a book with a tab for each of its parts, and a cat that has an opinion.
class CollectionMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowCollection& data);
  void resumeWithData(const Payload&) override { refresh(); }

  /// The file that the file page shows: 0 for all of them.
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

  // By tab
  std::vector<const Part*> _listed;
  TabBtnWidget* _tabs = nullptr;
  int _tab = 0, _file = 0;
};

}  // namespace qel
