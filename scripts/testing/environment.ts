// Jest waits half a second for a worker to end. Giving back its memory piece by piece can take longer.
process.once('beforeExit', () => process.exit());

export { default } from 'jest-environment-node';
