import { isFound } from '../../core/utils';
import type { ModalOption } from '../../data/view/modalMetadata';
import { FlatListWithFilter } from '../../ui/FlatListWithFilter';
import { SelectOption } from '../../ui/SelectOption';

type BaseLayersProps = { options: readonly ModalOption[]; onOptionPress: (option: ModalOption) => void };

/** The maps that can lie under everything else; one of them does. */
export const BaseLayers = ({ options, onOptionPress }: BaseLayersProps) => (
  <FlatListWithFilter
    data={options}
    filterFn={({ text }, search) => isFound(search, text)}
    // Two maps may have the same name.
    keyExtractor={(_, index) => String(index)}
    renderItem={({ item }) => <SelectOption option={item} selected={item.selected} onSelect={onOptionPress} />}
  />
);
