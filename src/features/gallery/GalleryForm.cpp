/*
 * Shows a search form in an overlay. create() lays out the rows and keeps the four that are read
 * or filled later; search() checks the count and asks for the collection, whose answer goes to
 * list(). The name, order and count are read when the answer comes.
 */
#include "core/Language.h"
#include "features/collection/CardCollection.h"
#include "features/gallery/Gallery.h"
#include "model/Card.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

using Gallery::say;

namespace {

// Every kind of row: looks through the cards that the player has seen.
class GalleryForm final : public FormOverlay {
    void create(const SceneParams&) override
    {
        Form& form = addBox({.title = Language["Cards"], .help = {19}});
        name_ = form.addField({.caption = say("Name", "نام"), .id = "name"});
        count_ = form.addField(
            {.caption = say("At most", "حداکثر"), .text = "9", .isNumeric = true, .maxLength = 3, .id = "count"});
        order_ = form.addChoice({.labels = {say("First to last", "از اول"), say("Last to first", "از آخر")}});
        form.addDivider();
        list_ = form.addList({.size = {0, 92}, .emptyText = say("No such card.", "چنین کارتی نیست.")});
        form.addButtons({{.label = say("Search", "جستجو"), .onRelease = [this] { search(); }},
                         {.label = Language["Cancel"], .onRelease = [this] { close(); }, .isSecondary = true}});
    }

    void search()
    {
        if (Json(count_->text()).integer() < 1)
            return complain("Cards", say("How many?", "چند تا؟"));
        // The callback owns the hold on the activity indicator, so it lasts until the callback is
        // gone.
        getCardCollection(life.guard([this, busy = activityIndicator.hold()](const auto& ids) { list(ids); }),
                          complainOfFailure("Cards"));
    }

    void list(const std::vector<int>& baseIds)
    {
        std::vector<std::string> names;
        // Ids without a base card are skipped, and an empty name matches every card.
        for (const int id : baseIds)
            if (const BaseCard* kind = Card.baseCardWithId(id); kind && kind->name.starts_with(name_->text()))
                names.push_back(kind->name);
        // Reversed before the cut, so "Last to first" keeps the last names.
        if (order_->selected() == 1)
            std::ranges::reverse(names);
        // The smaller number wins, or resize() would add blank names: four matches with a limit of
        // 9 stay four.
        names.resize(std::min<std::size_t>(names.size(), Json(count_->text()).integer()));
        list_->showTexts(names);
    }

    Ref<TextField> name_;
    Ref<TextField> count_;
    Ref<RadioButtons> order_;
    Ref<ListBox> list_;
};

} // namespace

std::unique_ptr<Scene> makeGalleryForm()
{
    return std::make_unique<GalleryForm>();
}
