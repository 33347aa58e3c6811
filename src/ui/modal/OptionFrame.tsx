import { useEffect, useRef, type Dispatch, type SetStateAction } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_GREEN, QM_LIGHT_GREEN } from '../../core/colors';
import type { ModalOption } from '../../data/view/modalMetadata';
import { AffiliationOptions } from '../AffiliationOptions';
import { IconButton } from '../IconButton';
import { LegacyTextBox, type TextBoxHandle } from '../LegacyTextBox';
import { SelectOptions, SelectOptionsWithFilter } from '../SelectOptions';
import { btnBase } from '../styles';
import { Box, type FrameProps } from './frame';

/** Stays when the opener replaces its request by another one, so that nothing that was picked is lost. */
export type ListState = {
  /** Members, in the order in which they were picked. */
  picked: Record<string, true>;
  /** The text that filters members; undefined while the search is closed. */
  search?: string;
  /** Something was changed in a list whose close button saves. */
  changed: boolean;
};

type Properties = FrameProps & {
  list: ListState;
  setList: Dispatch<SetStateAction<ListState>>;
  onSelect: (option: ModalOption) => void;
  onMember: (jid: string) => void;
  onMultiselect: () => void;
};

/** Offers options, or the members of a set. */
export const OptionFrame = ({ metadata, theme, onClose, list, setList, onSelect, onMember, onMultiselect }: Properties) => {
  const { type, label, hasSearch, source } = metadata;
  const { picked, search } = list;
  const { t } = useTranslation();
  const filter = useRef<TextBoxHandle>(null);
  const areMembers = source === 'affiliations';
  const Options = hasSearch ? SelectOptionsWithFilter : SelectOptions;

  const openSearch = () => setList((current) => ({ ...current, search: '' }));
  const isSearching = search !== undefined;
  useEffect(() => {
    if (isSearching) filter.current?.focus();
  }, [isSearching]);

  return (
    <>
      <Box label={label} theme={theme} saves={list.changed} onClose={onClose} style={hasSearch && !areMembers && styles.full}>
        {areMembers ? (
          <AffiliationOptions
            metadata={metadata}
            search={search ?? ''}
            picked={type === 'multiselect' ? picked : undefined}
            handlePress={onMember}
          />
        ) : (
          // The search and the place in one list mean nothing to the next.
          <Options key={label} metadata={metadata} onSelect={onSelect} />
        )}
      </Box>
      {areMembers && (
        <View style={styles.buttons}>
          {!isSearching && (
            <IconButton
              iconName="search"
              iconSize={20}
              iconColor={theme.iconColor}
              btnStyle={[btnBase, { borderColor: theme.borderColor.LIGHT }]}
              onPress={openSearch}
              accessibilityLabel={t('common:labels:search')}
            />
          )}
          {type === 'multiselect' && (
            <IconButton
              iconName="check"
              iconSize={20}
              iconColor={QM_LIGHT_GREEN}
              btnStyle={[btnBase, { borderColor: QM_GREEN }]}
              onPress={onMultiselect}
              accessibilityLabel={t('common:actions:confirm')}
            />
          )}
        </View>
      )}
      {isSearching && (
        <LegacyTextBox
          ref={filter}
          label={t('common:actions:filter')}
          defaultValue={metadata.value}
          onChange={(text) => setList((current) => ({ ...current, search: text }))}
        />
      )}
    </>
  );
};

const styles = StyleSheet.create({
  full: { flex: 1 },
  buttons: { flexDirection: 'row', gap: 10, marginVertical: 10 },
});
