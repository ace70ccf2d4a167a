#pragma once

/// Everything that other features may ask of the player's development.
///
/// The models answer questions about what is there and what is possible, on client and server alike: Player, Bag,
/// HeroList, TeamBook; HeroGrowth, EquipGrowth, Reborn, Purchases, Recruit, TeamRules for steps and their prices;
/// CombatSystem for how strong teams are; ConsumeSystem for what makes prices and yields better; SystemKeeper for what
/// is unlocked. Get them from the world:
///
///   world().get<HeroList>().getHeroById("H002");      models that hold data
///   SystemKeeper(world()).isUnlock("Arena_System");   rules that only look
///
/// A feature with data of its own below "player" takes it from PlayerSync, in the constructor of its model. A model
/// that changes heroes' attributes, prices or yields does so through a SkillEffect.
///
/// The systems beside this file send requests and report success by the events of Events.h. Include the one that you
/// need; this file brings all of them. Other features also use DevelopService for requests about a player's growth.
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/HeroPotentialSystem.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/RebornSystem.h"
#include "qel/gameplay/develop/RecruitSystem.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/SkillSystem.h"
