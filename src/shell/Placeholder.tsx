/*
 * Makes components that show just their translated label with a fixed note.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { absMiddle, font, fontColor, textBaseSize } from '../ui/styles';

/**
 * Call it outside of render: each call returns a new component type, which React would mount
 * afresh.
 */
export const named = (label: string) => {
  const Placeholder = () => {
    const { t } = useTranslation();
    return (
      <View style={absMiddle}>
        <Text style={styles.name}>{`${t(label)}: ${t('common:labels:na')}`}</Text>
      </View>
    );
  };
  return Placeholder;
};

const styles = StyleSheet.create({
  name: { color: fontColor.PRIMARY, fontFamily: font.REGULAR, fontSize: textBaseSize },
});
