/*
 * Picks an icon by the client type of a device and draws it at a fixed small size.
 */
import { getClientType } from '../../data/sets/presence';
import { CommonIcons } from '../../icons/common';
import { isTablet } from '../../platform/device';
import { SvgUri } from '../SvgUri';

/**
 * Holds functions, so only the icon that is looked up gets built.
 */
const DEVICES: Record<string, () => string> = { cc: CommonIcons.desktop, hh: CommonIcons.cellPhone, beacon: CommonIcons.beacon };
/**
 * Settled once at loading; used for a type that the table lacks, or for none.
 */
const otherDevice = isTablet ? CommonIcons.tablet : CommonIcons.drone;

/** Tells the devices of one person apart. */
export const DeviceIcon = ({ device }: { device: Parameters<typeof getClientType>[0] }) => (
  <SvgUri width={20} height={20} svgXmlData={(DEVICES[getClientType(device) || ''] ?? otherDevice)()} />
);
