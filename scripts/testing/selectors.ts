/** All selectors, for whoever holds each of them against the same rule. */
export * from '../../src/data/sets/selectors';
export * from '../../src/data/sets/workspaceSelectors';
export * from '../../src/data/sets/memberSelectors';
export * from '../../src/data/positions/selectors';
export * from '../../src/data/files/selectors';
export * from '../../src/data/chat/selectors';
export * from '../../src/data/rights/selectors';
export * from '../../src/data/drawings/selectors';
