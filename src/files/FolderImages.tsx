import { createElement, useEffect, useEffectEvent, type ComponentType } from 'react';
import { shallowEqual } from 'react-redux';
import { QM_WHITEBOARD } from '../data/files/objectTypes';
import { selectCarousel } from '../data/files/selectors';
import { createCarousel, toggleSwipeMode } from '../data/files/slices';
import type { NodeId } from '../data/files/types';
import { ROUTES } from '../data/view/route';
import { dispatch, state } from '../store/access';
import { screenOf } from '../ui/screens';
import type { OpenFolder } from './folder';

type Properties = { folder: OpenFolder; onOpen: (nodeId: NodeId) => void; onBack: () => void };
type Screen = ComponentType<{
  jid: string;
  onBack: () => void;
  carouselFiles: Record<NodeId, OpenFolder['node']>;
  onCarouselChange: (nodeId: NodeId) => void;
}>;

/** An image of a folder. One swipes to the others in the order in which the folder lists them. */
export const FolderImages = ({ folder: { node, rows }, onOpen, onBack }: Properties) => {
  const images = rows.filter(({ type }) => type === QM_WHITEBOARD);
  const nodes = images.map((image) => image.nodeId);
  const begin = useEffectEvent(() => {
    const carousel = selectCarousel(state());
    if (shallowEqual(carousel?.files, nodes)) return;
    dispatch(createCarousel(nodes, node!.nodeId));
    // Whoever draws while somebody adds an image to the folder goes on drawing.
    if (carousel) dispatch(toggleSwipeMode(carousel.isSwipeMode));
  });
  const order = nodes.join(' ');
  useEffect(() => begin(), [order]);
  const carouselFiles = Object.fromEntries(images.map((image) => [image.nodeId, image]));
  return createElement(screenOf(ROUTES.imageWhiteboard) as Screen, { jid: node!.jid, onBack, carouselFiles, onCarouselChange: onOpen });
};
