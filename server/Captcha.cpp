/*
 * Counts the calls that a player makes through behindCaptcha and, once there are too many within a
 * minute, refuses them until he has typed the digits of a picture. It all rests on one RobotCheck
 * row for each player: the wrapper raises its calls, getCaptcha writes the answer into it and
 * sends the picture, and challengeResponse either removes the row, which clears the way, or counts
 * a wrong guess.
 */
#include "server/Captcha.h"

#include "base/Geometry.h"
#include "base/Strings.h"
#include "core/Endpoints.h"
#include "features/account/AccountEndpoints.h"
#include "server/ErrorCodes.h"

#include <cmath>

namespace standin {

namespace {

constexpr int digitCount = 4;
// In pixels. A row is a multiple of four bytes, as the file format wants it.
constexpr int width = 260;
constexpr int height = 78;

// Each digit is one stroke through points of a grid that is 4 wide and 8 high, written as pairs of x and y.
constexpr std::string_view digitStrokes[] = {
    "103042463818060210",         "122028",   "01103041430848",
    "01103041423414344547381807", "38300545", "400003334447381807",
    "3010020718384745341405",     "004018",   "14030110304143341405071838474534",
    "1838464130100103143443"};

// How much of each pixel is ink, from 0 to 1.
using Ink = std::vector<double>;

// Stamps a round pen along the line. A pixel gets radius + 0.5 less its distance from the pen:
// with a radius of 3.2 it is full up to 2.7 away, half at 3.2 and bare from 3.7. The clamp's lower
// bound is the ink already there, so a later line never lightens an earlier one.
void drawLine(Ink& ink, Point from, Point to, double radius)
{
    // Steps are at most a pixel long, so the stamps leave no gaps. The 1 avoids a division by zero
    // when both ends are the same.
    const int steps = 1 + int(std::hypot(to.x - from.x, to.y - from.y));
    const int reach = int(radius) + 2;
    for (int step = 0; step <= steps; ++step) {
        const Point pen = from + (to - from) * (double(step) / steps);
        for (int y = std::max(0, int(pen.y) - reach); y < std::min(height, int(pen.y) + reach); ++y)
            for (int x = std::max(0, int(pen.x) - reach); x < std::min(width, int(pen.x) + reach); ++x)
                ink[y * width + x] =
                    std::clamp(radius + 0.5 - std::hypot(x - pen.x, y - pen.y), ink[y * width + x], 1.0);
    }
}

// Tilted and crossed by thin lines, but plain to a child.
Ink scribble(const std::string& digits, Random& random)
{
    Ink ink(width * height);
    for (double x = 49; const char digit : digits) {
        const double size = random.real(5.4, 6.4);
        const Matrix placing = Matrix::placing({x, random.real(34, 44)}, random.real(-16, 16), size * 1.1, size);
        const std::string_view stroke = digitStrokes[digit - '0'];
        const auto pointAt = [&](size_t index) {
            return placing * Point{stroke[index] - '2', stroke[index + 1] - '4'};
        };
        for (size_t index = 2; index < stroke.size(); index += 2)
            drawLine(ink, pointAt(index - 2), pointAt(index), 3.2);
        x += 54;
    }
    for (int line = 0; line < 3; ++line)
        drawLine(ink, {0, random.real(8, height - 8)}, {width, random.real(8, height - 8)}, 0.5);
    return ink;
}

// A BMP file, brown on cream. Clients tell a picture's format by its content.
std::string pictureFile(const Ink& ink)
{
    constexpr int headerSize = 54;
    constexpr int onePlaneOf24Bits = 1 | 24 << 16;
    constexpr int blueGreenRed[][2] = {{0xd8, 0x13}, {0xf6, 0x31}, {0xff, 0x6b}};
    std::string file = "BM";
    // A negative height puts the top row first.
    for (const int word : {headerSize + 3 * width * height, 0, headerSize, 40, width, -height, onePlaneOf24Bits})
        for (int shift = 0; shift < 32; shift += 8)
            file += char(word >> shift);
    file.resize(headerSize);
    for (const double share : ink)
        for (const auto& [paper, pen] : blueGreenRed)
            file += char(int(std::lerp(paper, pen, share)));
    return file;
}

RobotCheck checkOf(Call& call)
{
    return call.database.find<RobotCheck>(call.playerId).value_or(RobotCheck{.id = call.playerId});
}

Page getCaptcha(Call& call)
{
    if (call.playerId == 0)
        return Page::notFound();
    RobotCheck check = checkOf(call);
    check.answer.clear();
    while (check.answer.size() < digitCount)
        check.answer += toText(call.random.between(0, 9));
    call.database.save(check);
    return {pictureFile(scribble(check.answer, call.random)), "image/bmp"};
}

// A picture takes one answer.
Answer challengeResponse(Call& call)
{
    RobotCheck check = checkOf(call);
    // A refusal here leaves the picture's answer unspent. The sixth try has to wait for a minute
    // after the fifth wrong one and, if it is wrong too, so does the seventh.
    if (check.guesses >= RobotCheck::mostGuesses && call.now - check.lastGuessAt < minute)
        return Refusal{.code = ErrorCode::TooOften, .needsCaptcha = check.isDue()};

    // Taken out before it is compared, so that a wrong guess spends it. An empty one matches
    // nothing, not even an empty response.
    const std::string answer = std::exchange(check.answer, {});
    if (!answer.empty() && call.body["resp"].text() == answer) {
        call.database.remove(check);
        return {};
    }
    ++check.guesses;
    check.lastGuessAt = call.now;
    call.database.save(check);
    return Refusal{.code = ErrorCode::CaptchaInvalid, .needsCaptcha = check.isDue(), .keepsChanges = true};
}

} // namespace

Routes::Handler behindCaptcha(Routes::Handler handler)
{
    return [handler = std::move(handler)](Call& call) -> Answer {
        RobotCheck check = checkOf(call);
        // Asked before the minute is looked at: waiting doesn't help a player who is due, only a
        // right answer does.
        if (check.isDue())
            return Refusal{.code = ErrorCode::CaptchaNeeded, .needsCaptcha = true};
        if (call.now - check.countingSince >= minute)
            check = {.id = check.id, .countingSince = call.now};
        // The 31st call within a minute still goes through, but its answer asks for the captcha.
        // The 32nd is refused above.
        ++check.calls;
        call.database.save(check);

        Answer answer = handler(call);
        if (check.isDue())
            answer.data.set("needs_captcha", true);
        return answer;
    };
}

void addCaptcha(Routes& routes)
{
    routes.get(API_Captcha, getCaptcha);
    routes.post(API_SubmitCaptcha, challengeResponse);
}

} // namespace standin
