/**
 * Exports an empty request table, so it adds no calls.
 */
export const dashboard = {}
