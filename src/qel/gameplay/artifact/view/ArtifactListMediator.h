#pragma once

#include <map>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactPage.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

class Cell;

/// All artifacts in a row, and a page for the chosen one: ArtifactLockMediator or ArtifactDevelopMediator.
class ArtifactListMediator : public QelAreaViewMediator, public ArtifactPageHost {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const ShowArtifact& data);
  void didFinishLaunching() override { notifyWaiting("enter_artifact_list_view"); }
  void resumeWithData(const Payload&) override { refresh(); }
  Value linkParameters() const override { return writeFields(ShowArtifact{_artifactId}); }

  const std::string& artifactId() const override { return _artifactId; }
  void showArtifact(const std::string& id) override;

 private:
  std::string firstArtifact(const ShowArtifact& data) const;
  void addCell(const Artifact& artifact);
  void refresh();
  void showPageOfArtifact();
  void onUnlocked();

  std::string _artifactId;
  std::map<std::string, Cell*> _cells;
  // Whether the page is that of a locked artifact.
  bool _showsLocked = false;
};

}  // namespace qel
