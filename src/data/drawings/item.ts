import { XMLSerializer } from '../../core/xml';
import { objectItem, shareItem } from '../files/objectXml';
import { featureItem } from './featureXml';

const itemBuilders = { Feature: featureItem, Object: objectItem, Share: shareItem };

type Kind = keyof typeof itemBuilders;

class Builder<K extends Kind> {
  constructor(
    private readonly kind: K,
    private readonly model: Parameters<(typeof itemBuilders)[K]>[0],
  ) {}

  /** The item as XML text; fails when the model is nothing that an item can hold. */
  build() {
    const item = itemBuilders[this.kind](this.model as never);
    if (!item) throw new Error(`No ${this.kind.toLowerCase()} item`);
    return new XMLSerializer().serializeToString(item);
  }
}

/** Publish-subscribe items, which every write of drawings, objects and shares carries. */
export const Item = { Builder };
