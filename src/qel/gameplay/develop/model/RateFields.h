#pragma once

#include <utility>

namespace qel {

/// A fighter's rates: as battles call them, and as the tables of whole fighters write them.
inline constexpr std::pair<const char*, const char*> kRateFields[] = {
    {"atkrate", "AtkRate"},           {"defrate", "DefRate"},         {"critrate", "CritRate"},
    {"uncritrate", "UncritRate"},     {"critstrg", "CritStrg"},       {"blockrate", "BlockRate"},
    {"unblockrate", "UnblockRate"},   {"blockstrg", "BlockStrg"},     {"effectrate", "EffectRate"},
    {"uneffectrate", "UneffectRate"}, {"effectstrg", "EffectStrg"},   {"hurtrate", "HurtRate"},
    {"unhurtrate", "UnhurtRate"},     {"becuredrate", "BeCuredRate"}, {"absorption", "Absorption"},
    {"reflection", "Reflection"},     {"atkweaken", "AtkWeaken"},     {"defweaken", "DefWeaken"}};

}  // namespace qel
