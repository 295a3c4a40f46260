#pragma once

#include "features/tribe/TribeCalls.h"
#include "scene/Switch.h"
#include "scene/TableView.h"
#include "ui/TabBar.h"

struct MemberAction;

// The members of the player's tribe, with what he may do about each of them. It asks for the list when it is made.
class TribeMemberView final : public TabContentView {
public:
    TribeMemberView();

    void show() override;
    // Asks for the list again.
    void reload();

private:
    void addHeader(const Rect& room);
    void addVisibilitySwitch(const Rect& room);
    void changeVisibility(bool isVisibleToMates);
    void showMembers(std::vector<TribeMember> members);
    void render(Group& row, const TribeMember& member);
    void updateLights();

    void openMenu(const TribeMember& member, const Rect& button);
    void ask(const MemberAction& action, int memberId);
    void perform(const MemberAction& action, int memberId);
    void changePosition(int memberId, TribePosition position);

    std::vector<TribeMember> members_;
    Ref<Text> name_;
    Ref<Text> count_;
    Ref<Switch> visibility_;
    Ref<TableView> list_;
    // By member, of the rows in sight.
    std::map<int, Ref<Image>> lights_;
};
