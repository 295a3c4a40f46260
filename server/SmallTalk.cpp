// What computer players say in the chats that people listen to: a welcome, an answer, and now and then something of
// their own.
#include "base/Strings.h"
#include "server/Chat.h"
#include "server/ComputerPlayers.h"
#include "server/Phrasebook.h"
#include "server/Presence.h"
#include "server/School.h"

namespace standin {

namespace {

constexpr Seconds pauseBetweenLooks = 2;
// From a person's line to its answer.
constexpr Seconds quickestAnswer = 3;
constexpr Seconds answerSpread = 5;
// Who has spoken so lately is still in the conversation.
constexpr Seconds memory = 180;
// People who talk with each other are interrupted only so often.
constexpr double interruptions = 0.25;
// It doubles with each line that nobody has answered, so that nobody comes back to a chat full of them.
constexpr Seconds shortestSilence = 120;
constexpr int longestMonologue = 5;
constexpr int mostSpeakers = 100;

// The room in which a person has been welcomed last. Its id is his.
struct Guest {
    static constexpr Sql table = "guests";
    int id = 0;
    int room = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("room", room);
    }
};

// A chat that people listen to.
struct Room {
    int id;
    std::string channel;
    std::vector<Account> people;
    std::vector<ChatLine> lines;
};

std::vector<Room> roomsInUse(const Call& call)
{
    std::map<int, std::vector<Account>> peopleByRoom;
    for (const Account& person : peopleOnline(call)) {
        peopleByRoom[person.tribeId].push_back(person);
        if (person.isCoach)
            peopleByRoom[schoolRoom].push_back(person);
    }
    std::vector<Room> rooms;
    for (auto& [id, people] : peopleByRoom)
        rooms.push_back({id, channelOfTribe(id), std::move(people), linesIn(call, channelOfTribe(id))});
    return rooms;
}

// ---- Who speaks, and how.

std::vector<Account> speakersIn(const Call& call, const Room& room)
{
    std::vector<Account> speakers;
    if (room.id == schoolRoom) {
        for (const Account& trainer : room.people)
            std::ranges::move(traineesOf(call, trainer), std::back_inserter(speakers));
        return speakers;
    }
    speakers = call.database.select<Account>("WHERE tribe_id = ? ORDER BY id LIMIT ?", room.id, mostSpeakers);
    std::erase_if(speakers, [&call](const Account& player) {
        return !player.isComputer || statusForMates(call, player) != Player_Status_Online;
    });
    return speakers;
}

// Whoever was named or has spoken last, if that was lately.
std::optional<Account> chooseSpeaker(const Call& call, const Room& room)
{
    const std::vector<Account> speakers = speakersIn(call, room);
    for (const ChatLine& line : room.lines | std::views::reverse)
        for (const Account& speaker : speakers)
            if (line.keptAt + memory > call.now &&
                (line.computerId == speaker.id || line.text().find(speaker.name) != std::string::npos))
                return speaker;
    return speakers.empty() ? std::nullopt : std::optional(call.random.pick(speakers));
}

// Says what hasn't been said for the longest time.
void speak(Call& call, const Room& room, const Account& speaker, std::vector<std::string> phrases,
           const std::string& listener)
{
    for (std::string& phrase : phrases)
        phrase = replaceAll(phrase, "$$name", listener);
    call.random.shuffle(phrases);
    const auto lastPlace = [&room](const std::string& phrase) {
        return room.lines.rend() - std::ranges::find(room.lines.rbegin(), room.lines.rend(), phrase, &ChatLine::text);
    };
    say(call, speaker, room.channel, std::ranges::min(phrases, {}, lastPlace));
}

// ---- When they speak.

const Account* findNewGuest(const Call& call, const Room& room)
{
    const auto isNew = [&](const Account& person) {
        const auto guest = call.database.find<Guest>(person.id);
        return !guest || guest->room != room.id;
    };
    const auto found = std::ranges::find_if(room.people, isNew);
    return found == room.people.end() || room.id == schoolRoom ? nullptr : &*found;
}

void welcome(Call& call, const Room& room, const Account& person)
{
    Guest guest{person.id, room.id};
    call.database.save(guest);
    const auto inPersian = speaksPersian(room.lines, person.name);
    if (const auto speaker = chooseSpeaker(call, room))
        speak(call, room, *speaker,
              inPersian ? phrasebook().welcome.in(*inPersian) : phrasebook().welcomeInBothLanguages, person.name);
}

bool isAmongPeople(const Call& call, const Room& room, const ChatLine& line)
{
    return std::ranges::any_of(room.lines, [&](const ChatLine& other) {
        return other.computerId == 0 && other.sender() != line.sender() && other.keptAt + memory > call.now;
    });
}

// Whether the last that a trainee has said was a question.
bool wasAsked(const Room& room)
{
    for (const ChatLine& line : room.lines | std::views::reverse)
        if (line.computerId != 0)
            return line.text().find('?') != std::string::npos || line.text().find("؟") != std::string::npos;
    return false;
}

Seconds answerTime(const ChatLine& line)
{
    return line.keptAt + quickestAnswer + line.id % answerSpread;
}

void answer(Call& call, const Room& room)
{
    const ChatLine& line = room.lines.back();
    if (isAmongPeople(call, room, line) && !call.random.chance(interruptions))
        return;
    const Answers& answers = phrasebook().answersTo(line.text());
    const bool hasTaught = room.id == schoolRoom && answers.areLesson && wasAsked(room);
    const Lines& lines = hasTaught ? phrasebook().taught : answers.said;
    if (const auto speaker = chooseSpeaker(call, room))
        speak(call, room, *speaker, lines.in(isPersian(line.text())), line.sender());
}

void breakSilence(Call& call, const Room& room)
{
    Seconds quietSince = 0;
    for (const Account& person : room.people)
        quietSince = std::max(quietSince, person.lastLoadAt);
    int monologue = 0;
    for (const ChatLine& line : room.lines)
        monologue = line.computerId != 0 && line.keptAt >= quietSince ? monologue + 1 : 0;
    if (!room.lines.empty())
        quietSince = std::max(quietSince, room.lines.back().keptAt);
    if (monologue == longestMonologue || call.now < quietSince + (shortestSilence << monologue))
        return;

    const Lines& topics = room.id == schoolRoom ? phrasebook().school
                          : room.id == 0        ? phrasebook().newcomers
                                                : phrasebook().tribe;
    const Account& listener = room.people.front();
    if (const auto speaker = chooseSpeaker(call, room))
        speak(call, room, *speaker,
              topics.in(speaksPersian(room.lines, listener.name).value_or(isPersian(speaker->name))), listener.name);
}

void chat(Call& call, Seconds since)
{
    for (const Room& room : roomsInUse(call)) {
        if (const Account* guest = findNewGuest(call, room))
            welcome(call, room, *guest);
        else if (room.lines.empty() || room.lines.back().computerId != 0 || answerTime(room.lines.back()) <= since)
            breakSilence(call, room);
        else if (answerTime(room.lines.back()) <= call.now)
            answer(call, room);
    }
}

} // namespace

void addSmallTalk(Routes& routes)
{
    routes.habit("chat", pauseBetweenLooks, chat);
}

} // namespace standin
