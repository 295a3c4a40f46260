/*
 * Answers the links that lead out of the game with small bilingual pages. addWebPages ties each
 * path to a handler, and each handler builds its page from fixed texts, without reading the call
 * or touching the database. The visit is not recorded here.
 */
#include "server/Routes.h"

// The pages that the game's links lead to, for the practice phone's browser.
namespace standin {

namespace {

Page site(Call&)
{
    return Page::web(
        {.title = {"Grovanta", "گروانتا"},
         .text = {
             "Collect brave fruit, put them to work in your village, and send them out to fight. "
             "Today's news: the orchard is calm, and the kiwis are up to something.",
             "میوه‌های دلیر را جمع کن و به نبرد بفرست. "
             "خبر امروز: باغ آرام است و کیوی‌ها نقشه‌ای در سر دارند."}});
}

// The game pays for the visit when the player comes back after more than five minutes.
Routes::PageHandler socialPage(Bilingual title)
{
    // The handler outlives this function, so it keeps its own copy of the title.
    return [title](Call&) {
        return Page::web({.title = title,
                          .text = {"Thanks for dropping by! If this is your first visit, leave the page open for a "
                                   "little over five minutes: gold will be waiting for you.",
                                   "ممنون که سر زدی! اگر بار اولت است، این صفحه را کمی بیشتر از پنج دقیقه باز بگذار: "
                                   "وقتی آن را ببندی، طلا منتظرت است."},
                          .links = {{{"Our website", "سایت ما"}, "https://www.grovanta.test/"}}});
    };
}

// The link has the game's own scheme instead of https, so the browser hands it to the game.
Page storePage(Call&)
{
    return Page::web({.title = {"Grovanta in the store", "گروانتا در فروشگاه"},
                      .text = {"Here a real store would offer the newest version, and ask for your rating. "
                               "This one has nothing to install.",
                               "فروشگاه واقعی نسخه تازه را می\u200Cداد و امتیازت را می\u200Cپرسید. "
                               "این یکی چیزی برای نصب ندارد."},
                      .links = {{{"Open the game", "باز کردن بازی"}, "grovanta://open"}}});
}

} // namespace

// The empty path is the front page.
void addWebPages(Routes& routes)
{
    routes.get("", site);
    routes.get("facebook", socialPage({"Grovanta on Facebook", "گروانتا در فیس‌بوک"}));
    routes.get("instagram", socialPage({"Grovanta on Instagram", "گروانتا در اینستاگرام"}));
    // All the stores share one page. Two of the paths are listed with and without the slash at the
    // end, as separate routes.
    for (const char* path :
         {"appstore", "bazar", "bazar/", "google", "iraqapps", "myket", "myket/", "sibche", "vitrin", "zarn"})
        routes.get(path, storePage);
}

} // namespace standin
