/*
 * Shows messages as a scrolling list of cards and sends the player's answers to the server. A
 * visit fetches the messages into `messages_`, and `showMessages` then gives the table just the
 * heights of the rows; the table asks for a row by its index, and `fillRow` draws it from
 * `messages_`. So the rows and `messages_` must keep the same order and count. An answer goes out
 * through `decide` or `acceptInvitation`; the first marks the message and rebuilds the rows, the
 * second leaves the page.
 */
#include "features/chat/InboxView.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "features/navigation/ProfileScenes.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/TableView.h"
#include "ui/ActivityIndicatorView.h"

namespace {

constexpr double gap = 6;
constexpr double padding = 9;
// Of the line with the age, without and with buttons.
constexpr double ageHeight = 14;
// The buttons are 26 high, which leaves 4 to spare; if they grow, this must too.
constexpr double buttonLineHeight = 30;
constexpr Size buttonSize{82, 26};

double cardWidth()
{
    return TopBar::contentArea().width - 3 * gap;
}

// `heightOf` measures with these options and `fillRow` draws with them. A size or width changed in
// just one of the two would let the words run out of the card.
Text::Options words(std::string text, double size, Font font)
{
    return {.text = std::move(text),
            .size = size,
            .font = font,
            .color = Palette::darkBlueColor,
            .width = cardWidth() - 2 * padding,
            .align = Align::Start,
            .anchor = Anchor::top};
}

Text::Options titleOf(const Message& message)
{
    return words(message.title, 15, Font::Title);
}

Text::Options textOf(const Message& message)
{
    return words(message.text, 13, Font::Text);
}

// No view's life ends this: the player comes home to his new tribe in any case.
void acceptInvitation(const TribeRequest& request)
{
    const auto goHome = [busy = activityIndicator.hold(Language["Accepting Request"])] {
        scenes.gotoScene(HomeParams{});
    };
    acceptUserInviteRequest(request, goHome, showFailureOrOfferReload("Requests"));
}

void considerInvitation(const TribeRequest& request)
{
    if (!mainPlayer.isInTribe())
        return acceptInvitation(request);
    showSimpleDialog({.title = "Invitation",
                      .text = "Warning! If you accept this invitation you will leave your current tribe!",
                      .action = [request] { acceptInvitation(request); },
                      .buttonText2 = "Cancel"});
}

} // namespace

InboxView::InboxView(Fetch fetch) : fetch_(fetch)
{
    list_ = add<TableView>({}, {.size = body.size(),
                                .startMargin = gap,
                                .endMargin = cornerRoom,
                                .hasScrollBar = true,
                                .onRowRender = [this](Group& row, int index) { fillRow(row, messages_[index]); },
                                .id = "messages"});
    emptyText_ = add<Text>({}, {.text = Language["No messages"],
                                .size = 16,
                                .font = Font::Title,
                                .color = Palette::darkBlueColor,
                                .maxWidth = body.width - 2 * padding,
                                .id = "noMessages"});
    emptyText_->isVisible = false;
}

void InboxView::show()
{
    const auto take = [this, busy = activityIndicator.hold(Language["Fetching Messages"])](const auto& messages) {
        messages_ = messages;
        showMessages();
        emptyText_->isVisible = messages_.empty();
    };
    fetch_(shown.guard(take), showFailure("Message Fetch"));
}

void InboxView::showMessages()
{
    // Read before the rows go, and limited afterwards, for the new list may be shorter: an offset
    // of 300 with a new maximum of 180 becomes 180.
    const double offset = list_->offset();
    list_->deleteAllRows();
    for (const Message& message : messages_)
        list_->insertRow(heightOf(message) + gap);
    list_->scrollTo(std::min(offset, list_->maxOffset()));
}

double InboxView::heightOf(const Message& message)
{
    // These texts are made just to be measured. With a title of 20 and a text of 40, a card is 18
    // + 20 + 40 + 14 = 92 high without buttons, and 108 with them.
    const double title = message.title.empty() ? 0 : Text(titleOf(message)).height();
    return 2 * padding + title + Text(textOf(message)).height() +
           (answersTo(message).empty() ? ageHeight : buttonLineHeight);
}

void InboxView::fillRow(Group& row, const Message& message)
{
    const Rect card = Rect::around({}, {cardWidth(), heightOf(message)});
    row.add<Shape>({}, {.size = card.size(),
                        .radius = 8,
                        .fill = Palette::lightBlueColor2,
                        .stroke = Palette::blueColor,
                        .strokeWidth = 1.5});
    double top = card.top() + padding;
    if (!message.title.empty())
        top += row.add<Text>({0, top}, titleOf(message)).height();
    row.add<Text>({0, top}, textOf(message));

    const Rect inside = card.grown(-padding);
    const std::vector<Answer> answers = answersTo(message);
    // The middle of the last line, moved down by 2: it lies 13 - 2 = 11 above the inner edge with
    // buttons, and 7 - 2 = 5 without.
    const double lineY = inside.bottom() - (answers.empty() ? ageHeight : buttonSize.height) / 2 + 2;
    row.add<Text>({Language.leadingEdge(inside).x, lineY}, {.text = Toolbox::getAge(message.creationDate),
                                                            .size = 10,
                                                            .color = Palette::darkGreyColor,
                                                            .anchor = Language.leadingAnchor()});
    // The first at the end of the line, the others before it.
    Point place{Language.trailingEdge(inside).x - Language.mirrorX(buttonSize.width / 2), lineY};
    for (const Answer& answer : answers) {
        row.add<ZNButtonView>(place, {.imageName = answer.imageName,
                                      .size = buttonSize,
                                      .label = Language[answer.label],
                                      .onRelease = answer.onRelease,
                                      .id = answer.label});
        place.x -= Language.mirrorX(buttonSize.width + gap);
    }
}

// The order of the tests matters: a link gives its button whatever else holds, then an answered
// message has none, and then the kind decides. `heightOf` and `fillRow` both ask here, so the room
// for the last line fits what is drawn on it.
std::vector<InboxView::Answer> InboxView::answersTo(const Message& message)
{
    const TribeRequest& request = message.request;
    if (!message.link.empty())
        return {{"More", [link = message.link] { phone.openURL(link); }}};
    if (message.isDecide)
        return {};
    // `request` is a reference, but `[=]` copies what it refers to, so the buttons don't depend on
    // `messages_` staying as it is.
    if (message.messageType == InboxKind::JoinRequest && mainPlayer.isInTribe())
        return {{"Accept", [=, this] { decide(request, acceptUserJoinRequest, "Accepting Request"); }},
                {"Reject", [=, this] { decide(request, rejectUserJoinRequest, "Rejecting Request"); },
                 Theme::redButtonImage},
                {"Profile",
                 [player = ProfileParams{request.requesterId, message.requesterName}] { scenes.showOverlay(player); },
                 Theme::blueButtonImage}};
    if (message.messageType == InboxKind::Invitation)
        return {{"Accept", [=] { considerInvitation(request); }},
                {"Reject", [=, this] { decide(request, rejectUserInviteRequest, "Rejecting Request"); },
                 Theme::redButtonImage}};
    return {};
}

// Marks the message once the server has agreed. A failure marks nothing, so the buttons stay for
// another try.
void InboxView::decide(const TribeRequest& request, Decision decision, const char* busyText)
{
    const auto finish = [this, id = request.id, busy = activityIndicator.hold(Language[busyText])] {
        // Looked up by its id, for another fetch may have replaced `messages_` since the button
        // was pressed, or left this message out.
        const auto message = std::ranges::find(messages_, id, &Message::id);
        if (message == messages_.end())
            return;
        message->isDecide = true;
        showMessages();
    };
    decision(request, life.guard(finish), showFailure("Requests"));
}
