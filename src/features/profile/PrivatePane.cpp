/*
 * Shows the player's private details in a table and opens an editor for the row that is tapped. An
 * editor's result goes into `mainPlayer` through `ProfileManager`, and `repaint` then reads all
 * the rows from there again. `isPending_` links the editors with `sendPrivateInfoToServer`, which
 * the owner of the pane calls and which also runs when the application exits.
 */
#include "features/profile/PrivatePane.h"

#include "core/Build.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "features/navigation/AccountScenes.h"
#include "features/profile/ProfileManager.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "scene/Text.h"

namespace {

constexpr double tableHeight = 180;

// To the server, the year 0 is none.
std::string birthYearText()
{
    return mainPlayer.birthYear.value_or(0) != 0 ? Language.adjustNumber(*mainPlayer.birthYear) : "";
}

// The leading 0 lets an emptied field through: no digits become "0" and so the year 0, where
// `std::stoi` would throw on an empty string. It doesn't change a real year, as "01370" is still
// 1370.
void keepBirthYear(std::string digits)
{
    ProfileManager::setBirthYear(std::stoi('0' + Toolbox::convertPersianNumberToEnglish(digits)));
}

} // namespace

PrivatePane::PrivatePane(Size size) : BaseView("privatePane")
{
    // The text fills what the table leaves above it. In a pane 220 high it gets 40, from -110 to
    // -70, and the table reaches from -70 to 110.
    const double textHeight = size.height - tableHeight;
    add<Text>({0, -tableHeight / 2}, {.text = Language["Private Descriptions"],
                                      .size = 11,
                                      .color = Palette::darkBlueColor,
                                      .width = size.width,
                                      .align = Language.languageAlignment(),
                                      .maxHeight = textHeight});
    table_ =
        add<FactTable>({0, textHeight / 2}, {.size = {size.width, tableHeight}, .labelShare = 1.0 / 3, .fontSize = 12});
    stage.systemEvent.connect(life, [this](const SystemEvent& event) {
        if (event.type == SystemEvent::Type::applicationExit)
            sendPrivateInfoToServer();
    });
}

void PrivatePane::repaint()
{
    // The tap handler copies the editor's parameters, since `editor` refers to a temporary that is
    // gone once the rows are built. The row and its editor thus start from the same text.
    const auto textRow = [this](const SetTextParams& editor, void (*keep)(std::string)) {
        return FactTable::Row{editor.titleText, editor.defualtText, [=, this] { editText(editor, keep); }};
    };
    table_->showRows(
        {textRow({SetTextParams::realName, mainPlayer.realName.value_or("")}, ProfileManager::setRealName),
         textRow({SetTextParams::birthYear, birthYearText(), Language["Birth Year Input Description"]}, keepBirthYear),
         {"Gender", mainPlayer.gender ? mainPlayer.gender->gender : "", [this] { editGender(); }},
         {.key = SetTextParams::phone,
          .value = Language.adjustNumber(mainPlayer.phone.value_or("")),
          .onTap = [this] { editPhone(); },
          .isLeftToRight = true},
         textRow({SetTextParams::address, mainPlayer.address.value_or("")}, ProfileManager::setAddress)});
}

// The flag is cleared before the request starts. An edit made while the request is under way sets
// it again, and so goes out with the next call. After a failure, too, it takes another call to
// send the details.
void PrivatePane::sendPrivateInfoToServer()
{
    // What is on its way isn't sent a second time, unless it fails.
    if (std::exchange(isPending_, false))
        ProfileManager::sendPrivateInfo({}, life.guard([this] { isPending_ = true; }));
}

// The details count as pending from the moment the editor opens, so even one that is closed
// without a change leads to a send. `keep` must store the text in `mainPlayer`, because `repaint`
// reads it back from there.
void PrivatePane::editText(SetTextParams params, void (*keep)(std::string))
{
    isPending_ = true;
    params.onSelect = life.guard([this, keep](const std::string& text) {
        keep(text);
        repaint();
    });
    scenes.showOverlay(std::move(params));
}

void PrivatePane::editGender()
{
    isPending_ = true;
    scenes.showOverlay(GenderSelectParams{.onSelect = life.guard([this](const GenderLabel& gender) {
        ProfileManager::setGender(gender.id);
        repaint();
    })});
}

// Only in the game's home country can a number be verified by a text message.
void PrivatePane::editPhone()
{
    if (Build::_serverType != "mycountry")
        return editText({SetTextParams::phone, mainPlayer.phone.value_or("")}, ProfileManager::setPhone);
    // Unlike the other editors, this one marks the details as pending only when the number has
    // been verified.
    const auto didVerify = [this] {
        isPending_ = true;
        repaint();
    };
    scenes.showOverlay(GetPhoneNumberParams{.completionCallback = life.guard(didVerify)});
}
