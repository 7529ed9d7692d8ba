import '@expo/metro-runtime';
import './styles';
import './start';
import { registerRootComponent } from 'expo';
import { ctx } from 'expo-router/_ctx';
import { ExpoRoot } from 'expo-router/build/ExpoRoot';
import { createElement } from 'react';

/**
 * What the router's own entry does in a browser, but in one go: that one pauses every few milliseconds. It also brings
 * what writes into a page's head, which no screen does.
 */
registerRootComponent(() => createElement(ExpoRoot, { context: ctx }));
