/**
 * Hands a file to the Windows spooler as a RAW document. The text is constant: printer and file come as values of two
 * variables. Windows PowerShell compiles C# 5, nothing newer.
 */
export const SPOOLER_SCRIPT = `
$ErrorActionPreference = 'Stop'
Add-Type -TypeDefinition @'
using System;
using System.IO;
using System.Runtime.InteropServices;

public static class RawSpooler
{
    [StructLayout(LayoutKind.Sequential, CharSet = CharSet.Unicode)]
    struct DocInfo1
    {
        [MarshalAs(UnmanagedType.LPWStr)] public string Name;
        [MarshalAs(UnmanagedType.LPWStr)] public string OutputFile;
        [MarshalAs(UnmanagedType.LPWStr)] public string DataType;
    }

    [DllImport("winspool.drv", CharSet = CharSet.Unicode, ExactSpelling = true, SetLastError = true)]
    static extern bool OpenPrinterW(string name, out IntPtr printer, IntPtr defaults);
    [DllImport("winspool.drv", CharSet = CharSet.Unicode, ExactSpelling = true, SetLastError = true)]
    static extern int StartDocPrinterW(IntPtr printer, int level, ref DocInfo1 document);
    [DllImport("winspool.drv", SetLastError = true)]
    static extern bool StartPagePrinter(IntPtr printer);
    [DllImport("winspool.drv", SetLastError = true)]
    static extern bool WritePrinter(IntPtr printer, byte[] bytes, int count, out int written);
    [DllImport("winspool.drv")]
    static extern bool EndPagePrinter(IntPtr printer);
    [DllImport("winspool.drv")]
    static extern bool EndDocPrinter(IntPtr printer);
    [DllImport("winspool.drv")]
    static extern bool ClosePrinter(IntPtr printer);

    public static void Print(string name, string file)
    {
        byte[] bytes = File.ReadAllBytes(file);
        IntPtr printer;
        Check("OpenPrinter", OpenPrinterW(name, out printer, IntPtr.Zero));
        try
        {
            DocInfo1 document = new DocInfo1 { Name = "Receipt", OutputFile = null, DataType = "RAW" };
            Check("StartDocPrinter", StartDocPrinterW(printer, 1, ref document) != 0);
            try
            {
                Check("StartPagePrinter", StartPagePrinter(printer));
                int written;
                Check("WritePrinter", WritePrinter(printer, bytes, bytes.Length, out written) && written == bytes.Length);
                EndPagePrinter(printer);
            }
            finally { EndDocPrinter(printer); }
        }
        finally { ClosePrinter(printer); }
    }

    static void Check(string call, bool succeeded)
    {
        if (succeeded) return;
        int number = Marshal.GetLastWin32Error();
        throw new IOException(call + " failed (" + number + ")");
    }
}
'@
try { [RawSpooler]::Print($env:RECEIPT_PRINTER, $env:RECEIPT_FILE) }
catch {
    # The shell's own error report breaks long lines, also in the middle of the reason.
    [Console]::Error.WriteLine($_.Exception.GetBaseException().Message)
    exit 1
}
`
