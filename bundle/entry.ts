import '@expo/metro-runtime';
import './styles';
import './start';
import { registerRootComponent } from 'expo';
import { App } from 'expo-router/build/qualified-entry';

/** What the router's own entry does in a browser, but in one go: that one pauses every few milliseconds. */
registerRootComponent(App);
