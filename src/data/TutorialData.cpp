/*
 * Reads the tutorial's script and its texts from JSON, and refuses a file as a whole if one of the
 * checks fails. Each `fields` function names the keys of one struct; a step hands its own `Fields`
 * on to its flags and its balloon, so their keys lie flat in the step's object. A balloon holds
 * text keys, which are looked up only when the step's pages are asked for.
 */
#include "data/TutorialData.h"

#include "base/Files.h"

#include <set>

namespace {

// A single key may stand without the list around it.
void textKeysField(Fields& f, std::string_view name, std::vector<std::string>& keys)
{
    // Goes through a Json value so that both forms can be read: "a" becomes ["a"], and a list
    // stays as it is. When writing, `value` already holds the list and `keys` is left alone.
    Json value = Json::from(keys);
    f(name, value);
    if (f.isReading())
        (value.isText() ? Json::array({value}) : value).into(keys);
}

} // namespace

void TutorialStep::SkipFlags::fields(Fields& f)
{
    f("heroTutorialAfterLevelFour", heroTutorialAfterLevelFour);
    f("mustBeIgnoredOnHeroTutorialOnSecondQuest", mustBeIgnoredOnHeroTutorialOnSecondQuest);
    f("heroTutorialAfterSecondQuest", heroTutorialAfterSecondQuest);
    f("levelUpTest", levelUpTest);
    f("coachTest", coachTest);
    f("skip", skip);
    f("skipLeagueTutorialTest", skipLeagueTutorialTest);
    f("skipLeagueTutorial", skipLeagueTutorial);
}

void TutorialStep::Balloon::fields(Fields& f)
{
    textKeysField(f, "text", text);
    f("image", image);
    f("size", size);
    f("dir", dir);
    f("mentorDelay", mentorDelay);
    f("dialogHasButton", dialogHasButton);
    f("labelOfDialogButton", labelOfDialogButton);
    f("isDialogBackInteractive", isDialogBackInteractive);
    f("isComplete", isComplete);
}

void TutorialStep::fields(Fields& f)
{
    f("id", id);
    f("type", type);
    f("level", level);
    f("testLevel", testLevel);
    f("scene", scene);
    f("sequenceStart", sequenceStart);
    f("quest", quest);
    f("essential", essential);
    f("delay", delay);
    flags.fields(f);
    f("name", name);
    f("params", params);
    f("length", length);
    f("key", key);
    balloon.fields(f);
    f("count", count);
    f("packId", packId);
    f("enable", enable);
    f("sequenceName", sequenceName);
    f("outcome", outcome);
    f("innerType", innerType);
    f("innerKey", innerKey);
    f("testText", testText);
    textKeysField(f, "heroTutorialTestText", heroTutorialTestText);
    f("isTutorial", isTutorial);
    f("hideAfterDelay", hideAfterDelay);
    f("returnsAt", returnsAt);
}

void TutorialScript::Mentor::fields(Fields& f)
{
    f("image", image);
    f("imageWidth", imageWidth);
    f("imageHeight", imageHeight);
}

std::optional<TutorialScript> TutorialScript::read(const Json& file)
{
    TutorialScript script;
    if (!file["images"].into(script.images) || !file["steps"].into(script.steps))
        return {};
    // The counts must match: with 12 entries in the file and 11 steps read, the script is refused
    // rather than run with a gap.
    if (script.steps.empty() || std::ssize(script.steps) != file["steps"].size())
        return {};
    // Unlike a step's name below, a mentor's image gets no exemption for being empty.
    for (const auto& [name, mentor] : script.images)
        if (!isSafeFileName(mentor.image))
            return {};
    std::set<int> ids;
    for (const TutorialStep& step : script.steps) {
        const bool hasSafeName = step.name.empty() || isSafeFileName(step.name);
        // Ids start at 1, so a step left at the default 0 is refused, and so is the second of two
        // steps with the same id.
        if (step.id <= 0 || !ids.insert(step.id).second || !hasSafeName)
            return {};
    }
    return script;
}

std::optional<TutorialTexts> TutorialTexts::read(const Json& file)
{
    const auto text = TableTexts::read(file["text"]);
    const auto tasks = TableTexts::read(file["tasks"]);
    // Lines are a must, tasks are not: a file without tasks gets an empty set. Tasks that are
    // there but can't be read, such as one with a number for its text, refuse the file.
    if (!text || (!tasks && file["tasks"].size() > 0))
        return {};
    return TutorialTexts{*text, tasks.value_or(TableTexts{})};
}

std::vector<std::string> TutorialTexts::localisedStringsForStep(const TutorialStep& step) const
{
    const TableTexts& texts = step.type == "task" ? tasks : text;
    std::vector<std::string> pages;
    for (const std::string& key : step.balloon.text)
        pages.push_back(texts[key]);
    return pages;
}
