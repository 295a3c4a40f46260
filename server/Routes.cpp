/*
 * Keeps the handlers that features register, by kind and path, and turns their results into what
 * is sent. An `Answer` becomes the JSON of a reply, and a `Page` becomes an HTTP reply with its
 * own headers. Habits are wrapped so that the time of their last run is kept in the database.
 */
#include "server/Routes.h"

#include <ranges>

namespace standin {

namespace {

// A habit is found again by its name alone, so one that is renamed starts afresh.
struct HabitRun {
    static constexpr Sql table = "habit_runs";
    static constexpr Sql indexes[] = {"name"};
    int id = 0;
    std::string name{};
    Seconds lastAt = 0;

    void fields(Fields& f)
    {
        f("id", id);
        f("name", name);
        f("last_at", lastAt);
    }
};

} // namespace

Json Answer::toReply() const
{
    if (!refusal) {
        // Null data goes out as an empty object, so a success has an object there even with
        // nothing to say.
        Json reply{{"status", true}, {"data", data.isNull() ? Json::object() : data}};
        return metadata.isNull() ? reply : reply.set("metadata", metadata);
    }
    // A refusal with words of its own sends only these: its code and arguments are left out.
    if (!refusal->text.empty())
        return {{"status", false}, {"error", refusal->text}};

    Json reason{{"code", refusal->code}};
    if (!refusal->arguments.empty())
        reason.set("arguments", refusal->arguments);
    if (refusal->needsCaptcha)
        reason.set("needs_captcha", true);
    return {{"status", false}, {"data", reason}};
}

HttpReply Page::toHttp() const
{
    HttpReply reply{.status = status, .response = body, .responseHeaders{{"Content-Type", contentType}}};
    if (!cookie.empty())
        reply.responseHeaders.emplace_back("Set-Cookie", cookie + "; Path=/; Secure; HttpOnly");
    return reply;
}

void Routes::post(std::string_view path, Handler handler)
{
    postForAnyone(path, [handler = std::move(handler)](Call& call) -> Answer {
        if (call.playerId == 0)
            return Refusal{ErrorCode::AccessDenied};
        return handler(call);
    });
}

void Routes::postForAnyone(std::string_view path, Handler handler)
{
    posts_[std::string(path)] = std::move(handler);
}

void Routes::get(std::string_view path, PageHandler handler)
{
    pages_[std::string(path)] = std::move(handler);
}

void Routes::postForm(std::string_view path, PageHandler handler)
{
    forms_[std::string(path)] = std::move(handler);
}

void Routes::everySecond(Job job)
{
    jobs_.push_back(std::move(job));
}

void Routes::habit(std::string name, Seconds pause, Habit habit)
{
    habits_.push_back([name = std::move(name), pause, habit = std::move(habit)](Call& call) {
        const auto last = call.database.findBy<HabitRun>("name", name);
        // A time that lies ahead dates from a clock that has been put right since.
        const bool isKnown = last && last->lastAt <= call.now;
        // With a pause of 60 and a last run at 1000, nothing happens up to 1059. At 1060 the habit
        // runs, with 1000 as its `since`.
        if (isKnown && call.now < last->lastAt + pause)
            return;
        habit(call, isKnown ? last->lastAt : call.now);
        // The time is saved only after the habit has run, so if that throws, the same stretch is
        // still due.
        HabitRun run = last.value_or(HabitRun{.name = name});
        run.lastAt = call.now;
        call.database.save(run);
    });
}

// Null if no route fits. A route without a slash at its end has to match the whole path.
const Routes::PageHandler* Routes::findPage(const std::string& path) const
{
    // Backwards, so that of two paths that fit the longer is met first.
    for (const auto& [route, handler] : pages_ | std::views::reverse)
        if (route == path || (route.ends_with('/') && path.starts_with(route)))
            return &handler;
    return nullptr;
}

} // namespace standin
