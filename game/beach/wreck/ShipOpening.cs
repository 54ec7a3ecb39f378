using System.Collections;
using QuillfenVR.Audio;

/// <summary>A part of a ship that swings open. Its animator has the states Open and Closed, and a trigger for the way.</summary>
public abstract class ShipOpening : Component
{
    [Authored] private SoundClip openClip;
    [Authored] private AudioSourceHelper audioPreset;
    [Authored] private Animator animator;

    public bool IsOpen { get; protected set; }

    /// <summary>At once and without a sound, for who restores a scene.</summary>
    public void ForceSetOpen(bool open)
    {
        IsOpen = open;
        animator.Play(open ? "Open" : "Closed", 0, 1f);
    }

    /// <summary>Whoever leaves meanwhile finds it open.</summary>
    protected IEnumerator Swing()
    {
        bool isThrough = false;
        try
        {
            animator.SetTrigger("Open");
            AudioManager.Instance.Play(openClip, audioPreset, Transform.Position);
            yield return Wait.Seconds(openClip.Length);
            isThrough = true;
        }
        finally
        {
            if (isThrough) IsOpen = true;
            else ForceSetOpen(true);
        }
    }
}
