import { Item } from '../drawings/item';
import type { ObjectItemModel } from './objectXml';
import { BOOKMARK, QM_GMS } from './objectTypes';
import type { NodeId } from './types';

/** Where an object is, and whether the map shows it there. */
export class GeoTag {
  constructor(
    public lat: number,
    public lon: number,
    public mappable = false,
  ) {}

  toItemModel() {
    return { lat: this.lat, lon: this.lon, mappable: this.mappable ? 'True' : 'False' };
  }
}

/** An object that the app makes itself, where others begin as a file. */
export class QmObject {
  constructor(
    /** Missing until the server knows it. */
    public jid: string | undefined,
    public name: string,
    public geoTag: GeoTag | undefined,
    public type: string,
  ) {}

  toItemModel(): ObjectItemModel {
    return { jid: this.jid, name: this.name, loc: this.geoTag?.toItemModel(), type: this.type };
  }

  toItemXML() {
    return new Item.Builder('Object', this.toItemModel()).build();
  }
}

/** An incident of the national dispatch system. */
export class GmsItem extends QmObject {
  static readonly DType = QM_GMS;

  constructor(
    jid: string | undefined,
    name: string,
    geoTag: GeoTag | undefined,
    public controlRoom: string,
    public incidentNumber: string,
    public data: Record<string, unknown>,
  ) {
    super(jid, name, geoTag, GmsItem.DType);
  }

  override toItemModel() {
    const { controlRoom: control_room, incidentNumber: incident_number, data } = this;
    return { control_room, incident_number, data, ...super.toItemModel() };
  }
}

export class Bookmark extends QmObject {
  static readonly DType = BOOKMARK;

  constructor(
    jid: string | undefined,
    name: string,
    geoTag: GeoTag | undefined,
    public url: string,
    public subType: string,
    public params: Record<string, unknown>,
    public containerType?: string,
    /** Where an existing link lies. */
    public nodeId?: NodeId,
  ) {
    super(jid, name, geoTag, Bookmark.DType);
  }

  override toItemModel() {
    const { url, subType, params, containerType } = this;
    return { url, subType, params, containerType, ...super.toItemModel() };
  }
}
