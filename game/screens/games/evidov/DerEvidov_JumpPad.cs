/// <summary>Lets the skater hop.</summary>
public class DerEvidov_JumpPad : Component;
