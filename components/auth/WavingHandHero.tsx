import { Image, StyleSheet, View } from 'react-native';

export const WavingHandHero = () => (
  <View style={styles.card}>
    <Image source={require('@/assets/images/quorvellogo.jpg')} style={styles.logo} />
  </View>
);

const styles = StyleSheet.create({
  card: {
    width: 140,
    height: 140,
    marginBottom: 20,
    borderRadius: 34,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(99, 102, 241, 0.2)',
    backgroundColor: '#ffffff',
    boxShadow: '0 10px 24px rgba(99, 102, 241, 0.28)',
  },
  logo: { width: '100%', height: '100%', borderRadius: 34 },
});
