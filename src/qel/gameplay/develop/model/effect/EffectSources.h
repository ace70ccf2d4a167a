#pragma once

namespace qel {

class World;

/// Makes every model that gives attributes or other effects (SkillEffect). Effects count only once their model exists,
/// so code that adds them up calls this first, on client and server alike. A feature names its models in a file like
/// artifactEffects.cpp, which CMake finds.
void makeEffectSources(World& world);

}  // namespace qel
