import { Image, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { productSign } from '../platform/productSign';
import { font } from './styles';

const LARGE = 112;

/** The product's sign. */
export const Logo = ({ size = LARGE }: { size?: number }) => (
  <Image source={productSign} aria-hidden style={{ width: size, height: size }} />
);

/** In a low window the sign must not push everything else off the screen. */
export const useIsLow = () => useWindowDimensions().height < 700;

/** The sign with the product's name below it, as the screens before and after a session show it. */
export const LogoBlock = ({ size, nameSize }: { size?: number; nameSize?: number }) => {
  const isLow = useIsLow();
  return (
    <View style={styles.block}>
      <Logo size={size ?? (isLow ? 64 : LARGE)} />
      <Text role="heading" style={[styles.name, { fontSize: nameSize ?? (isLow ? 28 : 40) }]}>
        Quelmira
      </Text>
    </View>
  );
};

const styles = StyleSheet.create({
  block: { alignItems: 'center', gap: 8 },
  name: { color: '#fff', ...font.LOGO },
});
