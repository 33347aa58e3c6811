/*
 * Checks that a name of 60,000 characters is cut before it reaches a Text, in the breadcrumb as
 * well as in the select and data modals.
 */
import { act } from '@testing-library/react-native';
import type { ComponentProps } from 'react';
import { Text } from 'react-native';
import { renderScreen } from '../../scripts/testing/render';
import { showModal } from '../data/view/slices';
import { dispatch } from '../store/access';
import { Breadcrumb } from './Breadcrumb';

const NAME = 'Plans '.repeat(10_000);
const folder = { node: { name: NAME, nodeId: 2, parentNodeId: 1, tree_path: [2, 1] }, rootNodeId: 1, rootName: 'Alpha Team' };

test('a folder whose name has no end holds up nobody who opens it, its menu or its properties', () => {
  const screen = renderScreen(<Breadcrumb folder={folder as ComponentProps<typeof Breadcrumb>['folder']} onOpen={jest.fn()} />);
  // Searches the tree anew at each call, so one function measures the breadcrumb first and later
  // each modal.
  const longest = () => Math.max(...screen.UNSAFE_getAllByType(Text).map(({ props }) => String(props.children).length));
  const modals = [
    { type: 'select', label: NAME, options: [{ text: NAME }] },
    { type: 'data', label: 'Properties', data: [{ label: 'Name', value: NAME }] },
  ] as const;
  expect(longest()).toBeLessThan(1000);
  for (const modal of modals) {
    // Inside act the modal is rendered before the next line measures it; otherwise the old tree
    // might be measured.
    act(() => void dispatch(showModal(modal as unknown as Parameters<typeof showModal>[0])));
    expect(longest()).toBeLessThan(10_100);
  }
});
