#pragma once

#include "core/Endpoints.h"

#include <string>

// A table that the server may replace without a new build.
struct DataModuleEntry {
    const char* name;
    // Where the server offers it.
    const char* api;
    // Of the built-in content. Raise it with every change to that, or a stored download will win over it.
    int version;

    // Relative to the assets folder.
    std::string builtInFile() const { return std::string("tables/") + name + ".json"; }
};

// In the order in which they are brought up to date.
inline constexpr DataModuleEntry ModuleList[] = {
    {"TutorialData", API_TutorialExport, 2},
    {"TutorialDataSecondVersion", API_TutorialExport, 2},
    {"TutorialLanguage_fa", API_TutorialLangFaExport, 2},
    {"TutorialLanguage_en", API_TutorialLangEnExport, 2},
    {"CardComboData", API_ComboExport, 1},
    {"CardComboLanguage_fa", API_ComboLangFaExport, 1},
    {"CardComboLanguage_en", API_ComboLangEnExport, 1},
    {"BaseHeroItems", API_HeroItemsExport, 1},
    {"BaseHeroItemsLanguage_fa", API_HeroItemsLangFaExport, 1},
    {"BaseHeroItemsLanguage_en", API_HeroItemsLangEnExport, 1},
    {"BaseFruitLanguage_fa", API_FruitLangFaExport, 1},
    {"BaseFruitLanguage_en", API_FruitLangEnExport, 1},
};
