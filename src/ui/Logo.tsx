import { Image, StyleSheet, Text, View } from 'react-native';
import { font } from './styles';

const picture = require('../../images/qmlogo.png');

/** The product's sign. Its drawing is images/qmlogo.svg. */
export const Logo = ({ size = 112 }: { size?: number }) => <Image source={picture} aria-hidden style={{ width: size, height: size }} />;

/** The sign with the product's name below it, as the screens before and after a session show it. */
export const LogoBlock = ({ size, nameSize = 40 }: { size?: number; nameSize?: number }) => (
  <View style={styles.block}>
    <Logo size={size} />
    <Text role="heading" style={[styles.name, { fontSize: nameSize }]}>
      Quelmira
    </Text>
  </View>
);

const styles = StyleSheet.create({
  block: { alignItems: 'center', gap: 8 },
  name: { color: '#fff', fontFamily: font.LOGO },
});
