/*
 * Shares one pool of talk members through a single instance.
 */
namespace ZqNetWork;

public sealed class ContactPersonPool : BaseDataPool<ContactPerson>
{
    ContactPersonPool() { }

    public static ContactPersonPool Instance { get; } = new();
}
