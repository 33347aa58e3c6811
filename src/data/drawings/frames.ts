import { all, need, secondPart, type Handler } from '../../net/xmpp/elements';
import { push } from '../pushes';
import { Feature } from './feature';

/** The node of a map or an image on which people draw. */
export const isWhiteboard = (node: string) => node.startsWith('object:');

export const featureHandler: Handler = (items, node) => {
  if (all(items, 'feature').length === 0) return;
  const feature = Feature.fromXML(need(items, 'item'))?.toObject();
  if (feature) push('drawing', { jid: secondPart(node), feature });
};
