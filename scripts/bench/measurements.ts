// Each measures one part of the app's code, in a file of its own.
export { organisation } from './organisation';
export { content } from './content';
export { pushes } from './pushes';
export { groupsTab } from './groupsTab';
export { queue } from './queue';
