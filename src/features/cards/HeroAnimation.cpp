/*
 * Builds a skeleton whose pictures are looked up by attachment name and fetches those that are
 * missing. The figure begins hidden; starting it shows it and loops one animation from a point
 * that the stage's clock gives.
 */
#include "features/cards/HeroAnimation.h"

#include "core/FileNames.h"
#include "core/ResourceManager.h"
#include "scene/Stage.h"

namespace {

constexpr char animationName[] = "animation";

std::string pictureOf(const std::string& folder, const std::string& attachment)
{
    return Path_HeroesOnResource + folder + "/" + attachment + ".png";
}

Skeleton::Options skeletonOf(const HeroAnimation::Options& options)
{
    const auto pictureFor = [folder = options.folder](const std::string& attachment) {
        const std::string picture = pictureOf(folder, attachment);
        return ResourceManager.hasPicture(picture) ? picture : "";
    };
    return {SkeletonData::load(options.file), pictureFor, options.scale, options.id};
}

} // namespace

HeroAnimation::HeroAnimation(const Options& options) : Skeleton(skeletonOf(options))
{
    xScale = options.hasToFlipX ? -1 : 1;
    isVisible = false;
    // Every picture that arrives refreshes the figure by itself. The guard ties the callback to
    // this figure's life, since a download may end after the figure is gone.
    for (const std::string& attachment : missingAttachments())
        ResourceManager.fetchPicture(pictureOf(options.folder, attachment), life.guard([this] { refreshPictures(); }));
}

void HeroAnimation::addEnterFrame()
{
    isVisible = true;
    resume();
    setAnimation(0, animationName, true, stage.beat() / 1000);
}
