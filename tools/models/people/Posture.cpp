/*
 * Turns a described posture into bone turns. Puppet works from the hips outwards, since a bone's
 * own turn can only be found once its parents are set; hands and feet are goals from which elbows
 * and knees are solved. Clips call ToPose for each part they are asked for, on postures that Mix
 * and Through blend beforehand.
 */
#include "tools/models/people/Posture.h"

#include <algorithm>

namespace Models::People {

namespace {

quat Bent(vec3 degrees) { return Turn({-degrees.x, -degrees.y, degrees.z}); }

// A pose while it is worked out from the hips outwards, before the stance turns it.
class Puppet {
  public:
    vec3 PlaceOf(int bone) const { return InModel(Bones(), Pose)[bone][3]; }
    quat TurnOf(int bone) const {
        return bone < 0 ? quat(1, 0, 0, 0) : TurnOf(Bones()[bone].Parent) * Pose[bone].Turn;
    }
    // Takes a turn in model space and stores what is left after the parents' turns, so later
    // changes to a parent carry this bone along.
    void SetTurn(int bone, quat inModel) {
        Pose[bone].Turn = inverse(TurnOf(Bones()[bone].Parent)) * inModel;
    }

    // Bends the limb that begins with this bone, with its joint towards `bend`.
    void Reach(int upper, vec3 goal, vec3 bend) {
        const vec3 root = PlaceOf(upper), way = normalize(goal - root);
        const float first = length(Pose[upper + 1].Place), second = length(Pose[upper + 2].Place);
        // A goal out of reach is only pointed at: the limb stops just short of straight, which
        // keeps the joint's side defined.
        const float far = std::clamp(distance(goal, root), .06f, (first + second) * .999f);
        // The law of cosines gives how far along the way the joint lies. For an arm of .166 and
        // .159 with its hand .312 away, that is .159, and the elbow stands .047 aside.
        const float along = (far * far + first * first - second * second) / (2 * far);
        const vec3 aside =
            normalize(bend - way * dot(bend, way)) * std::sqrt(std::max(first * first - along * along, 0.f));
        Point(upper, way * along + aside);
        Point(upper + 1, way * (far - along) - aside);
    }

    Models::Pose Pose = AtRest(Bones());

  private:
    void Point(int bone, vec3 direction) {
        const quat now = TurnOf(bone);
        SetTurn(bone, quat(normalize(now * Pose[bone + 1].Place), normalize(direction)) * now);
    }
};

}

Pose Posture::ToPose() const {
    Puppet puppet;
    Pose& pose = puppet.Pose;
    const quat tumble = Bent({Tumble, 0, 0});
    pose[Hips].Place += Shift * vec3(1, 1, -1);
    // Hips, spine and chest share the turn to the side: of 30 degrees they take 9, 10.5 and 10.5.
    pose[Hips].Turn = tumble * Bent({0, Body.y * .3f, 0});
    pose[Spine].Turn = pose[Chest].Turn = Bent(Body * vec3(.5f, .35f, .5f));
    puppet.SetTurn(People::Head, tumble * Bent(Head + Body * vec3(.35f, .1f, .5f)));

    for (const bool left : {true, false}) {
        const vec3 axes(left ? 1 : -1, 1, -1), foot = left ? LeftFoot : RightFoot;
        const int arm = left ? LeftArm : RightArm, thigh = left ? LeftThigh : RightThigh;
        puppet.Reach(arm, puppet.PlaceOf(arm) + tumble * ((left ? Left : Right) * axes),
                     tumble * (vec3(.7f, -.4f, -.7f) * axes));
        puppet.SetTurn(left ? LeftWeapon : RightWeapon, tumble * Bent(Aim));
        // Feet are measured from their resting place in the model, not from the hips, so they stay
        // planted while the hips shift or tumble.
        puppet.Reach(thigh, Bones()[thigh + 2].Place + foot * axes, tumble * (vec3(.15f, .3f, 1) * axes));
        puppet.SetTurn(thigh + 2, tumble * Bent({foot.y * 130, 0, 0}));
        pose[left ? LeftSkirt : RightSkirt].Turn = slerp(quat(1, 0, 0, 0), pose[thigh].Turn, .8f);
    }
    // This comes last because the goals above are worked out as if the person faced straight
    // ahead.
    pose[Stance].Turn = Turn({0, -Facing, 0});
    return pose;
}

Posture Stooping(Posture posture) {
    posture.Shift.y -= .03f;
    posture.Body.x += 24;
    posture.Head.x -= 20;
    // The other one waves.
    if (posture.Right.y > 0) posture.Left = posture.Right;
    posture.Right = {.16f, -.2f, .16f};
    posture.Aim = {0, 0, 0};
    return posture;
}

// A new field of Posture has to join these lists, or it keeps its default in every blend.
Posture Mix(const Posture& from, const Posture& to, float part) {
    Posture between;
    for (const auto number : {&Posture::Facing, &Posture::Tumble})
        between.*number = mix(from.*number, to.*number, part);
    for (const auto vector : {&Posture::Shift, &Posture::Body, &Posture::Head, &Posture::Right,
                              &Posture::Left, &Posture::Aim, &Posture::RightFoot, &Posture::LeftFoot})
        between.*vector = mix(from.*vector, to.*vector, part);
    return between;
}

// Needs at least two keys with rising times. With keys at 0, .3 and 1, part .65 is halfway from
// the second to the third; beyond the ends, the outer postures hold.
Move Through(std::vector<std::pair<float, Posture>> keys) {
    return [keys = std::move(keys)](float part) {
        size_t next = 1;
        while (next + 1 < keys.size() && keys[next].first < part) ++next;
        const auto& [start, from] = keys[next - 1];
        const auto& [end, to] = keys[next];
        return Mix(from, to, smoothstep(start, end, part));
    };
}

Clip ClipOf(std::string name, float seconds, bool loops, Move move, std::vector<ClipEvent> events) {
    return {std::move(name), seconds, loops,
            [move = std::move(move)](float part) { return move(part).ToPose(); }, std::move(events)};
}

}
