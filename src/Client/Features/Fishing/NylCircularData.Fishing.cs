/*
 * Keeps one static stock of grid cells, filled with enough for a whole table, from which cells are
 * taken with GetFishingRectQueue and given back with Enquene.
 */
namespace Oxnyl.Client;

/// <summary>The cells of one table's grid, which each table leaves to the next.</summary>
public static partial class NylCircularData
{
    public const int RectCircularSize = NylFishingShooting.Columns * NylFishingShooting.Rows;

    static readonly NylCircularQueue<NylFishingShooting.FishingRect> FishingRectQueue = MakeCells();

    /// <summary>
    /// When the stock is used up a new cell is made, so the caller gets one in any case.
    /// </summary>
    public static NylFishingShooting.FishingRect GetFishingRectQueue() => FishingRectQueue.Dequeue() ?? new NylFishingShooting.FishingRect();

    public static void Enquene(NylFishingShooting.FishingRect cell) => FishingRectQueue.Enquene(cell);

    static NylCircularQueue<NylFishingShooting.FishingRect> MakeCells()
    {
        var cells = new NylCircularQueue<NylFishingShooting.FishingRect>(RectCircularSize);
        while (!cells.IsFull)
            cells.Enquene(new NylFishingShooting.FishingRect());
        return cells;
    }
}
