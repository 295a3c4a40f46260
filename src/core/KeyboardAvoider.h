#pragma once

#include "base/Global.h"
#include "scene/Group.h"

// Slides a form up above the on-screen keyboard while the player types. One form is tracked at a time.
class FormLifter {
public:
    // `form` is centred on a box of this height. `anchor` is the child that must stay in sight, usually the button
    // below the fields. Where the form stands at its first tracking is its place of rest.
    void track(Group& form, double boxHeight, const DisplayObject& anchor);

    // For when editing begins, and when it ends.
    void lift();
    void drop();
    // Closes the keyboard and drops the form.
    void dismiss();
    // Puts the form to rest at once, and tracks it.
    void reset(Group& form);
    // Stops the form where it is.
    void cancel();

private:
    struct Form {
        Ref<Group> group;
        double restY = 0;
        double liftY = 0;
    };

    Form* find(const Group* group);
    void slideTo(double y);

    std::vector<Form> forms_;
    Ref<Group> tracked_;
};

inline FormLifter& KeyboardAvoider = globalPlace<FormLifter>.object;
