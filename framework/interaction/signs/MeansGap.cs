namespace QuillfenVR;

/// <summary>Whoever points between the parts of this means it, unless something to take lies there, as between the arms of glasses.</summary>
public class MeansGap : Component;
