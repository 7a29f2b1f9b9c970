namespace Engine.Animation
{
    /// <summary>Updates all animations: states advance at the start of a frame, poses are applied after its steps.</summary>
    public sealed class AnimationSystem
    {
        readonly List<BodyAnimator> animators = [];
        readonly List<HumanoidPose> bodies = [];

        internal void Add(BodyAnimator animator) => animators.Add(animator);
        internal void Remove(BodyAnimator animator) => animators.Remove(animator);
        internal void Add(HumanoidPose body) => bodies.Add(body);
        internal void Remove(HumanoidPose body) => bodies.Remove(body);

        internal void Advance(float seconds)
        {
            for (int i = 0; i < animators.Count; i++) animators[i].Advance(seconds);
        }

        internal void Pose(float seconds) { for (int i = 0; i < bodies.Count; i++) bodies[i].Update(seconds); }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        public Animation.AnimationSystem Animation { get; } = new();

        partial void AdvanceAnimations() => Animation.Advance(FrameTime);
        partial void PoseBodies() => Animation.Pose(FrameTime);
    }
}
