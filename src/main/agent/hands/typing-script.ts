import { HELPER_START } from '../scripts/power-shell-start'

/**
 * Types text as characters and presses letter and digit keys by their number, both of which mean the same on every
 * keyboard layout. It lets go of what it still holds when its input closes, as when the app has crashed.
 *
 * Requests: "T " and the text in Base64; "K ", the key's number, " d" for down or " u" for up. Compiled with the C# of
 * Windows' own .NET, which is version 5.
 */
export const TYPING_SCRIPT = `${HELPER_START}
Add-Type -TypeDefinition @'
using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.RegularExpressions;

public static class TovraneTyping {
  [StructLayout(LayoutKind.Sequential)]
  struct Mouse { public int X, Y; public uint Data, Flags, Time; public UIntPtr Extra; }
  [StructLayout(LayoutKind.Sequential)]
  struct Key { public ushort Number, Scan; public uint Flags, Time; public UIntPtr Extra; }
  // The mouse's part gives the record the size that the system asks for.
  [StructLayout(LayoutKind.Explicit)]
  struct Either { [FieldOffset(0)] public Mouse Mouse; [FieldOffset(0)] public Key Key; }
  [StructLayout(LayoutKind.Sequential)]
  struct Input { public uint Type; public Either Event; }

  [DllImport("user32.dll", SetLastError = true)]
  static extern uint SendInput(uint count, Input[] inputs, int size);
  [DllImport("user32.dll")]
  static extern uint MapVirtualKeyW(uint code, uint type);

  const uint Up = 2, Unicode = 4;
  const ushort Tab = 9;
  static readonly HashSet<ushort> held = new HashSet<ushort>();

  public static void Serve() {
    string line;
    while ((line = Console.In.ReadLine()) != null) {
      string answer;
      try { answer = Answer(line); } catch (Exception) { answer = "fail error"; }
      Console.Out.WriteLine(answer);
    }
    foreach (ushort number in new List<ushort>(held)) Press(number, false);
  }

  static string Answer(string line) {
    if (line.StartsWith("T ")) return Type(Encoding.UTF8.GetString(Convert.FromBase64String(line.Substring(2))));
    Match key = Regex.Match(line, "^K ([0-9]{1,3}) ([du])$");
    if (!key.Success) return "fail request";
    int number = int.Parse(key.Groups[1].Value);
    if (!(number >= 48 && number <= 57 || number >= 65 && number <= 90)) return "fail key";
    return Press((ushort)number, key.Groups[2].Value == "d");
  }

  static string Press(ushort number, bool down) {
    string answer = Send(new List<Input> { Plain(number, down ? 0 : Up) });
    if (answer == "ok") { if (down) held.Add(number); else held.Remove(number); }
    return answer;
  }

  static string Type(string text) {
    List<Input> events = new List<Input>();
    foreach (char unit in text) {
      foreach (uint flag in new uint[] { 0, Up }) {
        events.Add(unit == Tab ? Plain(Tab, flag) : Event(0, unit, Unicode | flag));
      }
    }
    return events.Count == 0 ? "ok" : Send(events);
  }

  static Input Plain(ushort number, uint flags) {
    return Event(number, (ushort)MapVirtualKeyW(number, 0), flags);
  }

  static Input Event(ushort number, ushort scan, uint flags) {
    Key key = new Key { Number = number, Scan = scan, Flags = flags };
    return new Input { Type = 1, Event = new Either { Key = key } };
  }

  static string Send(List<Input> events) {
    uint sent = SendInput((uint)events.Count, events.ToArray(), Marshal.SizeOf(typeof(Input)));
    if (sent == events.Count) return "ok";
    return "fail sent-" + sent + "-of-" + events.Count + "-error-" + Marshal.GetLastWin32Error();
  }
}
'@ -CompilerParameters $compiler
[Console]::Out.WriteLine('ready')
[TovraneTyping]::Serve()
`
