#pragma once

#include <utility>

namespace qel {

/// A fighter's rates: the name in battle records, and the column in tables of whole fighters.
inline constexpr std::pair<const char*, const char*> kRateFields[] = {
    {"atkrate", "AtkRate"},           {"defrate", "DefRate"},         {"critrate", "CritRate"},
    {"uncritrate", "UncritRate"},     {"critstrg", "CritStrg"},       {"blockrate", "BlockRate"},
    {"unblockrate", "UnblockRate"},   {"blockstrg", "BlockStrg"},     {"effectrate", "EffectRate"},
    {"uneffectrate", "UneffectRate"}, {"effectstrg", "EffectStrg"},   {"hurtrate", "HurtRate"},
    {"unhurtrate", "UnhurtRate"},     {"becuredrate", "BeCuredRate"}, {"absorption", "Absorption"},
    {"reflection", "Reflection"},     {"atkweaken", "AtkWeaken"},     {"defweaken", "DefWeaken"}};

}  // namespace qel
