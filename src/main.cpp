// Does nothing; reaching the end of main returns 0.
int main() {}
