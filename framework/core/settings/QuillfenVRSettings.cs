/*
 * Hands shared materials, sounds and effects to the framework through one registered component.
 * Designers fill the authored fields, and each property returns its field as it stands, with no
 * check or fallback, so an asset left unassigned reaches the reader as null. The base class makes
 * the first copy to wake the Instance and keeps it across scene changes, so readers need that wake
 * to have happened before they go through Instance.
 */
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Assets that the whole framework shares, chosen by designers.</summary>
public class QuillfenVRSettings : SingletonBehaviour<QuillfenVRSettings>
{
    [Authored] private Material grabHighlightMaterial;
    [Authored] private Material attachHighlightMaterial;
    [Authored] private ImpactAudioMatrix impactAudioMatrix;
    [Authored] private OneShotEffect defaultBiteEffect;
    [Authored] private CookableItemAudioMatrix cookableItemAudioMatrix;
    [Authored] private SceneObject cookableItemIsHotEffect;
    [Authored] private OneShotEffect cookableItemBecameCookedEffect;
    [Authored] private OneShotEffect cookableItemBecameBurnedEffect;

    public Material GrabHighlightMaterial => grabHighlightMaterial;
    public Material AttachHighlightMaterial => attachHighlightMaterial;
    public ImpactAudioMatrix ImpactAudioMatrix => impactAudioMatrix;

    /// <summary>The crumbs of every item that has none of its own.</summary>
    public OneShotEffect DefaultBiteEffect => defaultBiteEffect;
    public CookableItemAudioMatrix CookableItemAudioMatrix => cookableItemAudioMatrix;

    /// <summary>The template of a looping effect.</summary>
    public SceneObject CookableItemIsHotEffect => cookableItemIsHotEffect;
    public OneShotEffect CookableItemBecameCookedEffect => cookableItemBecameCookedEffect;
    public OneShotEffect CookableItemBecameBurnedEffect => cookableItemBecameBurnedEffect;
}
