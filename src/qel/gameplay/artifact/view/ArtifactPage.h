#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/artifact/controller/ArtifactSystem.h"

namespace qel {

/// What the screen of artifacts offers its pages.
class ArtifactPageHost {
 public:
  virtual ~ArtifactPageHost() = default;
  virtual const std::string& artifactId() const = 0;
  virtual void showArtifact(const std::string& id) = 0;
};

/// Base of the pages of the screen of artifacts, which show the chosen artifact. refreshView is called after each
/// change of that artifact.
class ArtifactPage : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;

 protected:
  ArtifactPageHost& screen() const { return dynamic_cast<ArtifactPageHost&>(*host()); }
  const Artifact& artifact() const { return *get<ArtifactSystem>().getArtifactById(screen().artifactId()); }
};

}  // namespace qel
