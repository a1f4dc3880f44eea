import { expect, test } from 'vitest'
import { InjectedInputFilter } from './injected-input'

test.each([
  ['late', 1_999, 0, true],
  ['too late', 2_001, 0, false],
  ['stamped before it was announced', -150, 0, true],
  ['long before it was announced', -151, 0, false],
  ['6 px away', 10, 6, true],
  ['7 px away', 10, 7, false],
])('a click %s', (_case, after, away, injected) => {
  const filter = new InjectedInputFilter()
  filter.expectMouse(100, 100, 5_000)
  expect(filter.isInjectedMouse(100 + away, 100, 5_000 + after, 'button')).toBe(injected)
})

test('each announced click hides one click, and the pointer may settle there', () => {
  const filter = new InjectedInputFilter()
  filter.expectMouse(10, 10, 0)
  filter.expectMouse(10, 10, 0)
  const clicks = [1, 2, 3].map((t) => filter.isInjectedMouse(10, 10, t, 'button'))
  expect(clicks).toEqual([true, true, false])
  expect(filter.isInjectedMouse(12, 10, 4, 'move')).toBe(true)
  expect(filter.isInjectedMouse(30, 10, 5, 'move')).toBe(false)
})

test('of two moves at each place of a drag, the second may be heard after the next place was announced', () => {
  const filter = new InjectedInputFilter()
  filter.expectMouse(10, 10, 0)
  expect(filter.isInjectedMouse(11, 10, 1, 'move')).toBe(true)
  filter.expectMouse(50, 10, 2)
  expect(filter.isInjectedMouse(10, 10, 3, 'move')).toBe(true)
  expect(filter.isInjectedMouse(30, 10, 3, 'move')).toBe(false)
  expect(filter.isInjectedMouse(10, 10, 3, 'button')).toBe(false)
})

test('an announced key hides one press, however it is spelt', () => {
  const filter = new InjectedInputFilter()
  filter.expectKey('A', 'down', 0)
  expect(filter.isInjectedKey('b', 'down', 1)).toBe(false)
  expect(filter.isInjectedKey(undefined, 'down', 1)).toBe(false)
  expect([filter.isInjectedKey('a', 'down', 1), filter.isInjectedKey('a', 'down', 2)]).toEqual([true, false])
})

test('an Esc of the person is heard while the app presses its own', () => {
  const filter = new InjectedInputFilter()
  const hears = (...edges: ('down' | 'up')[]) => edges.map((edge) => !filter.isInjectedKey('Escape', edge, 1))
  filter.expectKey('Escape', 'down', 0)
  expect(hears('down', 'down')).toEqual([false, true])
  filter.expectKey('Escape', 'up', 0)
  expect(hears('down', 'up')).toEqual([true, false])
})

test('all keys but those that stop it are the app\'s from the start of its typing to the end, however long that takes', () => {
  const filter = new InjectedInputFilter()
  filter.expectTyping(1_000, 1_000)
  expect(filter.isInjectedKey('x', 'down', 4_000)).toBe(true)
  expect(filter.isInjectedKey(undefined, 'down', 4_000)).toBe(true)
  expect(['Escape', 'Ctrl', 'AltRight', 'Shift'].map((key) => filter.isInjectedKey(key, 'down', 4_000))).toEqual([false, false, false, true])
  filter.expectTyping(1_000, 4_100)
  expect(filter.isInjectedKey('x', 'down', 4_250)).toBe(true)
  expect(filter.isInjectedKey('x', 'down', 4_251)).toBe(false)
})

test('a character that is heard only after the next step was announced is still the app\'s', () => {
  const filter = new InjectedInputFilter()
  filter.expectTyping(1_000, 1_000)
  filter.expectTyping(1_000, 1_050)
  filter.expectKey('Enter', 'down', 1_500)
  expect(filter.isInjectedKey('x', 'down', 1_040)).toBe(true)
})

test('typing that broke off gives the keyboard back after its time limit, or when the next begins', () => {
  const filter = new InjectedInputFilter()
  filter.expectTyping(0, 0)
  expect([filter.isInjectedKey('x', 'down', 5_150), filter.isInjectedKey('x', 'down', 5_151)]).toEqual([true, false])
  filter.expectTyping(10_000, 10_000)
  filter.expectTyping(11_000, 11_000)
  filter.expectTyping(11_000, 11_050)
  expect(filter.isInjectedKey('x', 'down', 11_300)).toBe(false)
})
