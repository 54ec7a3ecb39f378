namespace QuillfenVR;

/// <summary>Whoever clicks something in here wants to have it, as out of the open backpack: it comes out, and the hand keeps it.</summary>
public class MeansTaking : Component;
