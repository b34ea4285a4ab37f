/** Rows added up by a key. The groups keep the order in which they were first met, and so do equal ones when sorted. */
export class Groups<Group> {
  private readonly groups = new Map<unknown, Group>()

  /** The group of this key; `empty` becomes it when there is none yet. */
  at(key: unknown, empty: Group): Group {
    if (!this.groups.has(key)) this.groups.set(key, empty)
    return this.groups.get(key)!
  }

  largestFirst(...sizes: ((group: Group) => number)[]): Group[] {
    return this.all().sort((a, b) => sizes.reduce((order, sizeOf) => order || sizeOf(b) - sizeOf(a), 0))
  }

  all(): Group[] {
    return [...this.groups.values()]
  }
}

export const byTotal = (group: { total_kurus: number }) => group.total_kurus
