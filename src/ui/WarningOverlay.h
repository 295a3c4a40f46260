#pragma once

#include "base/Fields.h"
#include "core/FileNames.h"

// What the information card explains. Its texts are shown as they are.
struct WarningParams {
    static constexpr char scenePath[] = "Scenes.WarningOverlay";

    // The general heading if empty.
    std::string title{};
    std::string description = "desc not provided";
    std::string image = Path_MissingImage;
    // A picture that is too large for the card shrinks.
    double imageWidth = 178;
    double imageHeight = 250;
    std::optional<std::int64_t> goldAmount{};
    // A screen, without "Scenes.", that does the "did" phase of its `show` again when the card closes.
    std::string preScene{};

    void fields(auto& f)
    {
        f("title", title);
        f("description", description);
        f("image", image);
        f("imageWidth", imageWidth);
        f("imageHeight", imageHeight);
        f("goldAmount", goldAmount);
        f("preScene", preScene);
    }
};
