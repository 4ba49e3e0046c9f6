/*
 * Holds three rings of containers, two of slot arrays and one of component maps, so that a new
 * unit need not allocate its own. OnInit fills them, the Get methods take one out, and the other
 * methods give it back. Nothing here clears a container, so that is left to its user.
 */
namespace Oxnyl.Client;

/// <summary>What every unit needs for its components, made in advance for as many units as a full room has.</summary>
public static partial class NylCircularData
{
    public const int CustomSize = 256;
    public const int CustomLenght = 5;
    public const int CustomcCircularSize = 20;

    static readonly NylCircularQueue<NylCustomBase?[]> CustomUpQueue = new(CustomSize);
    static readonly NylCircularQueue<NylCustomBase?[]> CustomLateUpQueue = new(CustomSize);
    static readonly NylCircularQueue<Map<Type, NylCustomBase>> CustomCircularQueue = new(CustomSize);

    public static void OnInit()
    {
        // Runs until the ring is full instead of counting to 256, so a second call only replaces
        // what has been taken out.
        while (!CustomUpQueue.IsFull)
            CustomUpQueue.Enquene(new NylCustomBase?[CustomLenght]);
        while (!CustomLateUpQueue.IsFull)
            CustomLateUpQueue.Enquene(new NylCustomBase?[CustomLenght]);
        while (!CustomCircularQueue.IsFull)
            CustomCircularQueue.Enquene(new Map<Type, NylCustomBase>(CustomcCircularSize));
    }

    /// <summary>
    /// When the ring has nothing left, a new array of 5 slots is made, so running out costs an
    /// allocation but does not fail.
    /// </summary>
    public static NylCustomBase?[] GetCustomUpQueue() => CustomUpQueue.Dequeue() ?? new NylCustomBase?[CustomLenght];

    public static NylCustomBase?[] GetCustomLateUpQueue() => CustomLateUpQueue.Dequeue() ?? new NylCustomBase?[CustomLenght];

    public static Map<Type, NylCustomBase> GetCustomCircularQueue() => CustomCircularQueue.Dequeue() ?? new Map<Type, NylCustomBase>(CustomcCircularSize);

    public static void EnqueneCustomUpQueue(NylCustomBase?[] slots) => CustomUpQueue.Enquene(slots);

    public static void EnqueneCustomLateUpQueue(NylCustomBase?[] slots) => CustomLateUpQueue.Enquene(slots);

    public static void Enquene(Map<Type, NylCustomBase> components) => CustomCircularQueue.Enquene(components);
}
