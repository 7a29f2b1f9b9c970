namespace Engine.Animation
{
    /// <summary>Updates all animations: states advance at the start of a frame, poses are applied after its steps.</summary>
    public sealed class AnimationSystem
    {
        readonly List<BodyAnimator> animators = [];
        readonly List<HumanoidPose> bodies = [];

        internal void Add(BodyAnimator one) => animators.Add(one);
        internal void Remove(BodyAnimator one) => animators.Remove(one);
        internal void Add(HumanoidPose one) => bodies.Add(one);
        internal void Remove(HumanoidPose one) => bodies.Remove(one);

        internal void Advance(float time)
        {
            for (int i = 0; i < animators.Count; i++) animators[i].Advance(time);
        }

        internal void Pose(float time) { for (int i = 0; i < bodies.Count; i++) bodies[i].Update(time); }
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
