/// <summary>
/// The stages Vurovu_Manager runs, each registered there with its own routine.
/// </summary>
public enum VurovuState { Title, Matching, Matched, Finished }
