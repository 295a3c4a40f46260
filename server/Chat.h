#pragma once

#include "server/Account.h"

// What is said in the chats that last: each tribe's, the newcomers' and the school's. Their newest lines are kept, and
// whoever begins to listen hears them. A habit finds what people have written since it last ran:
//
//     for (const ChatLine& line : linesIn(call, channelOfTribe(tribe.id)))
//         if (line.keptAt >= since && line.computerId == 0)
//             say(call, mate, line.channel, "So they say!");
namespace standin {

struct ChatLine {
    static constexpr Sql table = "chat_lines";
    static constexpr Sql indexes[] = {"channel"};

    int id = 0;
    std::string channel{};
    // Of the computer player who has said it, or 0. Who a person is, only his client's word tells.
    int computerId = 0;
    Seconds keptAt = 0;
    // As clients know it.
    Json record{};

    std::string sender() const { return record["sender"].text(); }
    std::string text() const { return record["text"].text(); }

    void fields(auto& f)
    {
        f("id", id);
        f("channel", channel);
        f("computer_id", computerId);
        f("kept_at", keptAt);
        f("record", record);
    }
};

// The newest last.
std::vector<ChatLine> linesIn(const Call& call, const std::string& channel);
// Has a computer player say something.
void say(Call& call, const Account& speaker, const std::string& channel, const std::string& text);
// The same in a battle's chat, which isn't kept.
void sayInBattle(Call& call, const Account& speaker, const std::string& channel, const std::string& text);
// What clients write there when they go.
void leaveBattleChat(Call& call, const Account& leaver, const std::string& channel);
bool isPersian(const std::string& text);
// Whether somebody of that name does. Nothing if he has given no sign of it.
std::optional<bool> speaksPersian(const std::vector<ChatLine>& lines, const std::string& name);
// Publishes what a client has written, unless it is no line of a chat. A battle's chat isn't kept.
void passOn(Call& call, const std::string& channel, const Json& record);

} // namespace standin
